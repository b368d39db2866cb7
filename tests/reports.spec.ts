import type { Locator } from '@playwright/test'
import { sendIssue } from '../service/areas/reports/issues.ts'
import { DEMO_PEOPLE, expect, openDevTools, test, type App } from './fixtures.ts'

const { foreman, master } = DEMO_PEOPLE
const INFO = '/api/report/info'

async function openReport(app: App, name: string) {
  await app.row(/^报表/).click()
  await app.row(name).click()
}

const section = (app: App, name: string) => app.screen.getByRole('region', { name, exact: true })

async function expectWithin(inner: Locator, outer: Locator) {
  const [tip, block] = await Promise.all([inner.boundingBox(), outer.boundingBox()])
  if (!tip || !block) throw new Error('Not in sight')
  expect(tip.x).toBeGreaterThanOrEqual(block.x)
  expect(tip.x + tip.width).toBeLessThanOrEqual(block.x + block.width + 0.5)
  expect(tip.y + tip.height).toBeLessThanOrEqual(block.y + block.height + 0.5)
}

test('a report arrives as a message, and is read once it is in sight, after a refusal and a lost connection', async ({
  app,
  server,
}) => {
  await app.startAs(foreman)
  const message = sendIssue(server.world, { userId: foreman.id, companyId: '11' }, '1')
  server.spoil(INFO, { refuse: { code: 0, msg: '报表正在生成' } })
  server.spoil(INFO, { drop: true })
  await openReport(app, '经营日报')
  await app.confirm('报表正在生成')
  await app.tap('重试')
  await app.confirm('网络连接失败')
  expect(message.is_read).toBe(0)
  await app.tap('重试')
  await expect(section(app, '各部门产值')).toBeVisible()
  await expect.poll(() => message.is_read).toBe(1)
})

test('a report shows what can be read of it, and counts as read', async ({ app, server, errors }) => {
  const block = (id: string, text: string, fields: object) => ({
    id,
    titleBar: { show: true, text },
    ...fields,
  })
  const table = { type: 2, head: [{ text: '项目', prop: 'name' }], list: [{ name: '云杉路', amount: null }] }
  const data = [
    null,
    block('1', '产值', { element: 'Pie', title: null, series: [{ type: 'pie', data: null, radius: null }] }),
    block('2', '成本', { element: 'Pie', series: '30%' }),
    block('3', '项目', { element: 'Tabulated', measure: null, analogData: table }),
  ]
  await app.startAs(foreman)
  const message = sendIssue(server.world, { userId: foreman.id, companyId: '11' }, '1')
  server.spoil(INFO, { refuse: { code: 1, msg: '', data } })
  await openReport(app, '经营日报')
  await expect(section(app, '产值').getByRole('figure')).toBeVisible()
  await expect(section(app, '成本')).toContainText('暂无数据')
  await expect(section(app, '项目')).toContainText('云杉路')
  await expect.poll(() => message.is_read).toBe(1)
  // The one that cannot be read is reported.
  expect(errors.splice(0)).toHaveLength(1)
})

test('nobody reads a report that was never sent to them', async ({ app, server }) => {
  await app.startAs(foreman)
  const message = sendIssue(server.world, { userId: foreman.id, companyId: '11' }, '2')
  await app.row(/^报表/).click()
  await expect(app.row('合同签约月报')).toBeVisible()
  server.world.messages = server.world.messages.filter(({ record }) => record !== message)
  await app.row('合同签约月报').click()
  await app.confirm('暂无权限查看该报表')
  await expect(app.screen).toContainText('暂无权限')
})

test('odd names read as they are; slices hide, tips stay within their block, and lists unfold', async ({
  app,
  server,
}) => {
  Object.assign(server.world.projects[0] ?? {}, { title: 'A&B 50%', type: '<b>桥</b>' })
  await app.startAs(foreman)
  sendIssue(server.world, { userId: foreman.id, companyId: '11' }, '1')
  await openReport(app, '经营日报')

  await expect(section(app, '市政事业部合同排名').locator('svg')).toContainText('A&B 50%')

  const ranked = section(app, '各类建筑签约金额')
  await ranked.scrollIntoViewIfNeeded()
  await expect(ranked.locator('svg')).toContainText('<b>桥</b>')
  const row = ranked.getByRole('button', { name: '<b>桥</b>' })
  const { width = 0, height = 0 } = (await row.boundingBox()) ?? {}
  const tip = ranked.getByRole('tooltip')
  for (const x of [2, width - 2]) {
    await row.tap({ position: { x, y: height - 4 } })
    await expect(tip).toContainText(/<b>桥<\/b>3,860\.00万元/)
    await expectWithin(tip, ranked)
  }
  await ranked.getByRole('heading').tap()
  await expect(tip).toBeHidden()

  const ring = section(app, '各部门产值')
  await ring.scrollIntoViewIfNeeded()
  const slices = ring.locator('svg path[fill="#5B8FF9"]')
  await expect(slices).toHaveCount(1)
  const entry = ring.getByRole('button', { name: '市政事业部' })
  await entry.tap()
  await expect(slices).toHaveCount(0)
  await expect(entry).toHaveAttribute('aria-pressed', 'false')
  await entry.click()
  await expect(slices).toHaveCount(1)
  const shares = await ring.getByRole('button').allInnerTexts()
  expect(shares.reduce((sum, text) => sum + Number(/：([\d.]+)%/.exec(text)?.[1]), 0)).toBeCloseTo(100, 1)

  const deals = section(app, '最近付款')
  const prices = deals.getByText(/^[\d,.]+元$/)
  await deals.getByRole('button', { name: '展开' }).tap()
  await expect(prices).toHaveCount(8)
  await deals.getByRole('button', { name: '收起' }).click()
  await expect(prices).toHaveCount(3)
  await deals.getByRole('button', { name: '查看全部' }).tap()
  await expect(app.heading('最近付款')).toBeVisible()
  await expect(app.screen.getByText(/^[\d,.]+元$/)).toHaveCount(8)
  await app.goBack()
  await expect(ring).toBeVisible()
})

test('an analysis is read to its end by finger and by mouse, with its pictures, and a number is called', async ({
  app,
  page,
}) => {
  await app.useSettings({ device: 'double', doubleSystem: { os: 'ios' } })
  await app.startAs(foreman)
  await openReport(app, '施工分析周报')
  const problems = app.screen.getByRole('article')
  await expect(problems).toHaveCount(3)
  await expect(app.button('未整改(7)')).toHaveAttribute('aria-pressed', 'true')

  const long = problems.first().getByText('经现场复测')
  const { height: cut = 0 } = (await long.boundingBox()) ?? {}
  await problems.first().getByRole('button', { name: '更多' }).click()
  expect((await long.boundingBox())?.height).toBeGreaterThan(cut)
  await problems.first().getByRole('button', { name: '查看第2张' }).click()
  await expect(page.getByRole('dialog', { name: '图片预览' })).toContainText('2 / 3')
  await app.goBack()
  await problems.first().getByRole('button', { name: '13900003002' }).click()
  expect(await app.deviceCalls('openUrl')).toEqual([['tel:13900003002']])

  const more = app.button('向上拉刷新，查看更多信息')
  await more.scrollIntoViewIfNeeded()
  const { x = 0, y = 0 } = (await more.boundingBox()) ?? {}
  const finger = await openDevTools(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', at?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: at ? [{ x: x + 50, y: at }] : [] })
  await touch('touchStart', y)
  await touch('touchMove', y - 60)
  await touch('touchEnd')
  await expect(problems).toHaveCount(6)
  await more.click()
  await expect(problems).toHaveCount(7)
  await expect(app.screen).toContainText('没有更多了~')

  await app.button('已整改(2)').click()
  await expect(problems).toHaveCount(2)
  await app.tab('投诉').click()
  await expect(app.button('未整改(1)')).toHaveAttribute('aria-pressed', 'true')
  await app.tab('质量').click()
  await expect(problems).toHaveCount(7)
  await expect(problems.first().getByRole('button', { name: '更多' })).toHaveCount(0)
})

test("a statement's wide table keeps the names, the header and the sums in sight", async ({ app }) => {
  await app.startAs(foreman)
  await openReport(app, '项目收支台账')
  const table = app.screen.getByRole('table')
  const cells = table.getByRole('row', { name: '崇贤高中宿舍楼' }).getByRole('cell')
  await cells.last().scrollIntoViewIfNeeded()
  await expect(cells.nth(1)).toHaveText('崇贤高中宿舍楼')
  await expect(cells.nth(1)).toBeInViewport({ ratio: 0.9 })
  await expect(table.getByRole('columnheader', { name: '结余' })).toBeInViewport()
  await expect(table.getByText('合计', { exact: true })).toBeInViewport()
})

test('the sums of a long table count all rows, of which more are drawn as the end comes near', async ({
  app,
  server,
}) => {
  const body = Array.from({ length: 70 }, (_, index) => ({ name: `项目${index + 1}号`, amount: '0.10' }))
  const head = [
    { key: 'name', label: '项目' },
    { key: 'amount', label: '结余', isSum: true },
  ]
  await app.startAs(foreman)
  await app.row(/^报表/).click()
  server.spoil(INFO, { refuse: { code: 1, msg: '', data: [{ element: 'Tabulated', head, body }] } })
  await app.row('项目收支台账').click()
  const rows = app.screen.getByRole('row')
  await expect(rows.last()).toContainText('7')
  await expect(rows).not.toHaveCount(72)
  for (const name of ['项目20号', '项目50号', '项目70号'])
    await rows.filter({ hasText: name }).scrollIntoViewIfNeeded()
  await expect(rows).toHaveCount(72)
})

test('one report is subscribed at once, another when an administrator agrees, and a refusal changes nothing', async ({
  app,
  otherApp,
  server,
}) => {
  const report = (name: string) => app.screen.getByRole('article', { name })
  const SCRIBE = '/api/subscribe/scribe'
  await app.startAs(foreman)
  await app.row(/^报表/).click()
  await app.tap('订阅')
  await expect(app.button('已订阅(4)')).toBeVisible()

  server.spoil(SCRIBE, { refuse: { code: 0, msg: '暂不能订阅' } })
  await report('合同签约月报').getByRole('button').click()
  await app.confirm('确定要订阅【 合同签约月报】报表吗？')
  await app.confirm('暂不能订阅')
  await expect(app.button('已订阅(4)')).toBeVisible()
  await report('合同签约月报').getByRole('button', { name: '订阅' }).click()
  await app.confirm('确定要订阅')
  await expect(app.button('已订阅(5)')).toBeVisible()

  server.spoil(SCRIBE, { delay: 200 })
  await report('产值完成月报').getByRole('button').dblclick()
  await app.dialog.getByRole('button', { name: '确认' }).dblclick()
  await expect(report('产值完成月报').getByRole('button', { name: '申请中' })).toBeDisabled()
  await expect(app.button('已订阅(5)')).toBeVisible()
  expect(server.requests(SCRIBE)).toHaveLength(3)

  await otherApp.startAs(master)
  await otherApp.row(/^待办事项/).click()
  await otherApp.expectPage('home/listDetail')
  await otherApp.screen
    .getByRole('article')
    .filter({ hasText: '申请订阅产值完成月报' })
    .getByRole('button')
    .click()
  await otherApp.tap('同意')
  await otherApp.tap('确认')
  await app.tap('返回')
  await app.row('产值完成月报').click()
  await expect(section(app, '月度完成产值')).toBeVisible()
  await app.tap('返回')

  await app.tap('订阅')
  await app.button('已订阅(6)').click()
  const own = app.screen.getByRole('dialog', { name: '已订阅报表' })
  await own.getByRole('article', { name: '资金周报' }).getByRole('button', { name: '取消' }).click()
  await app.confirm('确定要取消【 资金周报】报表吗？')
  await expect(own.getByRole('article')).toHaveCount(5)
})

import { addRecord } from '../service/areas/records/seed.ts'
import { QINGLING } from '../service/people.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { decide, openTodo, openTodos } from './flowDriver.ts'
import { driveForms } from './formDriver.ts'

const { master, manager, foreman, ganger } = DEMO_PEOPLE
const LIST = '/api/project_catalog/list'

const card = (app: App, name: string) => app.screen.getByRole('article').filter({ hasText: name })
const total = (app: App) => app.row('合同签约总额').locator('b')
/** The sum of the cards' contracts, in hundredths of 万. */
const sumOfCards = (texts: string[]) =>
  texts.reduce((sum, text) => sum + Math.round(Number(/[\d.]+/.exec(text)?.[0]) * 100), 0)

async function openProjects(app: App, person = master) {
  await app.startAs(person)
  await app.tab('项目').click()
  await expect(app.screen.getByRole('article').first()).toBeVisible()
}

async function openOverview(app: App, name: string) {
  await openProjects(app)
  await card(app, name).getByRole('button', { name: '编号' }).click()
  await app.expectPage('object/prjOverview')
}

const scrollToEnd = (app: App) =>
  expect(async () => {
    await app.screen.getByRole('article').last().scrollIntoViewIfNeeded()
    await expect(app.screen.getByText('- 加载完毕 -')).toBeVisible({ timeout: 200 })
  }).toPass()

test('projects are found by type, client and date over all pages, and the totals are theirs', async ({
  app,
  server,
}) => {
  await openProjects(app)
  server.spoil(LIST, { drop: true })
  await app.screen.getByRole('article').last().scrollIntoViewIfNeeded()
  await app.confirm('网络连接失败')
  await app.tap('加载失败，点击重试')
  await scrollToEnd(app)
  const all = await app.row('经营合同金额').allTextContents()
  expect(all.length).toBeGreaterThan(20)
  expect(sumOfCards(all)).toBe(
    Math.round(Number((await total(app).innerText()).replace(/[^\d.]/g, '')) * 100),
  )

  await app.tap('搜索')
  for (const name of ['教育建筑', '市政工程', '近半年']) await app.tap(name)
  await app.screen.getByRole('textbox', { name: '建设单位' }).fill('余杭')
  await app.tap('确定')
  await expect(card(app, '良渚第二小学扩建')).toBeVisible()
  await app.tap('移除教育建筑')
  await expect(card(app, '仁和大道改造提升')).toBeVisible()
  await expect(card(app, '良渚第二小学扩建')).toHaveCount(0)
  expect(server.requests(LIST).at(-1)?.fields).toMatchObject({
    jianzhuleixing: '["市政工程"]',
    jianshedanwei: '余杭',
  })

  await app.tap('在施项目')
  await app.tap('完工项目')
  await expect(card(app, '东塘河整治工程')).toBeVisible()
  await expect(app.button('移除市政工程')).toHaveCount(0)
})

test('a new question that fails shows no old cards; a failed refresh keeps them', async ({ app, server }) => {
  await openProjects(app)
  await app.tab('首页').click()
  const asked = server.requests(LIST).length
  server.spoil(LIST, { drop: true })
  await app.tab('项目').click()
  await app.confirm('网络连接失败')
  await expect(card(app, '云杉路综合管廊')).toBeVisible()
  // The lost refresh is repeated by itself.
  await expect.poll(() => server.requests(LIST)).toHaveLength(asked + 2)

  server.spoil(LIST, { refuse: { code: 0, msg: '服务繁忙' } })
  await app.tap('在施项目')
  await app.tap('完工项目')
  await app.confirm('服务繁忙')
  await expect(app.screen.getByRole('article')).toHaveCount(0)
  await expect(total(app)).toHaveText('--')
  await app.tap('重试')
  await expect(card(app, '东塘河整治工程')).toBeVisible()
})

test('the example project is closed after a question, unless the server refuses', async ({ app, server }) => {
  await openProjects(app)
  await app.tab('工作台').click()
  await app.row('请选择项目').click()
  await app.row('示例项目').click()
  await app.expectPage('index')
  await app.tab('项目').click()
  const example = card(app, '示例项目')
  await app.tap('收起示例项目')
  await expect(example).not.toContainText('动态利润率')
  server.spoil('/api/project_catalog/close', { refuse: { code: 0, msg: '暂时不能关闭' } })
  await app.tap('关闭示例项目')
  await app.confirm('关闭后无法恢复哦')
  await app.confirm('暂时不能关闭')
  await expect(example).toBeVisible()
  await app.tap('关闭示例项目')
  await app.confirm('关闭后无法恢复哦')
  await expect(example).toHaveCount(0)
  await scrollToEnd(app)
  const left = server.world.projects.filter(
    ({ companyId, finishedOn }) => companyId === QINGLING && !finishedOn,
  )
  await expect(app.screen.getByRole('article')).toHaveCount(left.length)
  await app.tab('工作台').click()
  await expect(app.row('请选择项目')).toBeVisible()
})

test('somebody sees the tabs that were granted, and is told whom to ask for others', async ({
  app,
  otherApp,
}) => {
  await openProjects(app, foreman)
  await expect(app.button('项目权限配置')).toHaveCount(0)
  await card(app, '云杉路综合管廊').getByRole('button', { name: '经营合同金额' }).click()
  await expect(app.dialog).toContainText('您没有【合同经营】的查看权限，请联系管理员配置')
  await app.tap('我知道了')

  await openProjects(otherApp, ganger)
  await card(otherApp, '云杉路综合管廊').getByRole('button', { name: '编号' }).click()
  await expect(otherApp.dialog).toContainText('您没有项目详情的查看权限，请联系管理员配置')
})

test('a figure leads to its records, one of these to itself, and Back to the same place', async ({
  app,
  server,
}) => {
  await openOverview(app, '云杉路综合管廊')
  await expect(app.row('投诉明细')).toContainText('1/2')
  await app.row('投诉明细').click()
  await expect(app.screen.getByRole('button', { name: '提交人' })).toHaveCount(2)
  await app.row('夜间施工噪声扰民').click()
  await app.expectPage('workbench/details')
  await expect(app.screen).toContainText('云杉社区居委会')
  await app.tap('返回')
  await app.tap('返回')
  await expect.poll(() => server.requests('/api/project_overview/index')).toHaveLength(2)

  await app.tab('材料').click()
  await app.row('浙江远达钢铁有限公司').click()
  await app.screen.getByRole('button', { name: '已付金额：' }).last().click()
  await expect(app.heading('已付金额列表')).toBeVisible()
  await app.tap('返回')
  await expect(app.tab('材料')).toHaveAttribute('aria-selected', 'true')
  await expect(app.screen.getByRole('button', { name: '已付金额：' })).toBeVisible()
  expect(server.requests('/api/material/index')).toHaveLength(1)
})

test('title, chart and figures belong to the tab in sight, however the answers come', async ({
  app,
  server,
}) => {
  await openOverview(app, '云杉路综合管廊')
  server.spoil('/api/project_cost/index', { delay: 1500 })
  server.spoil('/api/project_operate/index', { refuse: { code: 0, msg: '数据统计中' } })
  await app.tab('成本').click()
  await app.tab('资金').click()
  await expect(app.heading('资金使用情况')).toBeVisible()
  await expect.poll(() => server.requests('/api/project_cost/index')).toHaveLength(1)
  await app.tab('合同经营').click()
  await app.confirm('数据统计中')
  await expect(app.heading('资金使用情况')).toHaveCount(0)
  await expect(app.heading('成本控制及利润情况')).toHaveCount(0)
  await app.tap('重试')
  await expect(app.heading('合同经营情况')).toBeVisible()

  await app.tap('全屏查看')
  await app.expectPage('object/prjEchartbig')
  await app.tap('返回')
  await app.expectPage('object/prjOverview')
  await expect(app.heading('合同经营情况')).toBeVisible()
  expect(server.requests('/api/project_operate/index')).toHaveLength(2)
})

test('millions in the costs of a subcontractor are whole and in sight, however large the letters are', async ({
  app,
  page,
  server,
}) => {
  const main = { fenbaoshang: '浙江中安机电安装有限公司', querenchanzhi: '8888888.88', project_sn: 'XM1102' }
  addRecord(server.world, { app_name: '分包产值', by: manager.id, main, passes: 9 })
  await openOverview(app, '望湖花园二期')
  await app.tab('成本').click()
  await app.tap('查看详情')
  await app.tab('分包成本').click()
  const sums = app.screen.getByRole('row', { name: '合计' }).getByRole('cell')
  await expect(sums).toHaveText([/^￥8,888,888.88$/, /^￥[\d,]{10}\.\d\d$/])
  for (const size of ['100%', '200%']) {
    await page.addStyleTag({ content: `html body { -webkit-text-size-adjust: ${size} }` })
    await sums.last().scrollIntoViewIfNeeded()
    for (const sum of await sums.all()) {
      await expect(sum).toBeInViewport({ ratio: 1 })
      const lines = await sum.evaluate((cell) => {
        const text = document.createRange()
        text.selectNodeContents(cell)
        return text.getClientRects().length
      })
      expect(lines).toBe(1)
    }
  }
  const [title, project] = await Promise.all([
    app.heading('成本详情').boundingBox(),
    app.screen.getByRole('banner').getByText('望湖花园二期').boundingBox(),
  ])
  expect(project?.y).toBeGreaterThanOrEqual((title?.y ?? 0) + (title?.height ?? 0))
})

test('a payment counts once a second person has passed it', async ({ app, otherApp, page }) => {
  test.slow()
  await openOverview(app, '望湖花园二期')
  await app.tab('资金').click()
  await app.row('实际资金结余').first().click()
  await app.tab('项目付款').click()
  const payment = app.row('防水专项')
  await expect(app.row('收款方').first()).toBeVisible()
  await expect(payment).toHaveCount(0)

  await app.open()
  await app.openApplication('付款申请')
  const forms = driveForms(app, page)
  await forms.pick('项目名称', '望湖花园二期')
  await app.field('收款单位').fill('防水专项队')
  await app.field('付款金额').fill('1234.50')
  await app.field('款项用途').fill('防水专项')
  await app.tap('发起')
  await expect(app.toast).toHaveText('保存成功')
  await openTodos(otherApp, manager)
  await openTodo(otherApp, '付款申请')
  await decide(otherApp, '通过')
  await expect(otherApp.toast).toHaveText('审批成功')

  await app.open()
  await app.tab('项目').click()
  await card(app, '望湖花园二期').getByRole('button', { name: '编号' }).click()
  await app.tab('资金').click()
  await app.row('实际资金结余').first().click()
  await app.tab('项目付款').click()
  await expect(payment).toContainText('￥1,234.50')
})

test('a document is found by kind, looked at, downloaded and deleted', async ({ app, page, server }) => {
  await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
  const choose = async (item: string) => {
    await card(app, '分部工程验收记录').getByRole('button', { name: '操作' }).click()
    await page.getByRole('menuitem', { name: item }).click()
  }
  await openOverview(app, '云杉路综合管廊')
  await app.row('工程资料').click()
  await expect(app.screen.getByRole('article')).toHaveCount(3)
  await app.tap('筛选')
  await app.tap('竣工资料')
  await app.tap('确定')
  await expect(app.screen.getByRole('article')).toHaveCount(1)
  await choose('下载')
  await expect.poll(() => app.deviceCalls('openUrl')).toHaveLength(1)
  server.spoil('/oss/file/del', { refuse: { code: 0, msg: '文件被占用' } })
  await choose('删除')
  await app.confirm('确认删除文件？')
  await app.confirm('文件被占用')
  await page.getByRole('menuitem', { name: '删除' }).click()
  await app.confirm('确认删除文件？')
  await expect(card(app, '分部工程验收记录').getByRole('button', { name: '操作' })).toHaveCount(0)
  const { app_id } = server.world.applications.find(({ app_name }) => app_name === '工程资料') ?? {}
  await expect
    .poll(() => server.requests('/api/form_record/set_record'))
    .toMatchObject([{ fields: { app_id } }])
})

test('a project without any business shows zeros on every tab', async ({ app }) => {
  await openOverview(app, '南苑街道养老服务中心')
  for (const name of ['概况', '成本', '资金', '合同经营', '材料', '劳务', '分包', '发票']) {
    await app.tab(name).click()
    await expect(app.screen.getByRole('figure').first()).toBeVisible()
    await expect(app.screen).not.toContainText(/NaN|undefined|null|Infinity/)
  }
})

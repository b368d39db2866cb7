import { addRecord, purchase } from '../service/areas/records/seed.ts'
import { DEMO_PEOPLE, DINGTALK, expect, test } from './fixtures.ts'
import { decide, openTodo } from './flowDriver.ts'

const { manager, foreman } = DEMO_PEOPLE
const CATALOG = '/api/companyApplication/companyApp'

test.use({ userAgent: DINGTALK })

test.beforeEach(async ({ app }) => {
  await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
  await app.open('#/pages/login/c-ponents/dingdingLogin?corpId=ding1')
  await app.tap('进入')
  await expect(app.tab('待办理(3)')).toBeVisible()
})

test('the board counts, searches, and keeps a handled card until it is shown again', async ({
  app,
  page,
  server,
}) => {
  const cards = app.screen.getByRole('article')
  await expect.poll(() => server.world.sockets.size).toBe(1)
  addRecord(server.world, { ...purchase('PVC管，8：30到场', '安全网', 1, foreman.id), by: manager.id })
  await expect(app.tab('待办理(4)')).toBeVisible()
  await page.getByRole('searchbox').tap()
  // A turned phone keeps the field.
  for (const [width, height] of [
    [844, 390],
    [390, 844],
  ] as const)
    await page.setViewportSize({ width, height })
  await page.keyboard.type('pvC')
  await expect(cards).toHaveCount(1)
  await expect(cards).toContainText('PVC管，8：30到场')
  await app.tap('清除')
  await expect(cards).toHaveCount(4)
  await app.tap('回到顶部')
  await expect(app.heading(foreman.username)).toBeInViewport()

  await openTodo(app, 'PVC管')
  await decide(app, '通过')
  await expect(app.tab('待办理(3)')).toBeVisible()
  await expect(cards.first()).toContainText('已处理')

  await app.tab('报表').click()
  await expect(app.row('资金周报')).toBeVisible()
  await app.tap('刷新')
  await expect(app.row('经营日报')).toBeVisible()
  await app.tab('首页').click()
  await expect(cards).toHaveCount(3)

  await app.tab('已办理').click()
  await expect(cards.first()).toContainText('PVC管')
  await page.getByRole('searchbox').fill('塔吊')
  await expect(cards).toHaveCount(1)
  await app.tab('项目通知').click()
  await expect(app.tab('待办理(2)')).toHaveAttribute('aria-selected', 'true')
  await expect(cards).toHaveCount(2)
  await expect(page.getByRole('searchbox')).toBeEmpty()
  await expect(page.locator('dt-open-data')).toHaveCount(7)
})

test('an application is opened, asked for, sorted and taken off the board', async ({ app, page, server }) => {
  async function chooseByHolding(tile: string, item: string) {
    await app.button(tile).hover()
    await page.mouse.down()
    await expect(page.getByRole('menu')).toBeVisible()
    await page.mouse.up()
    await page.getByRole('menuitem', { name: item }).click()
  }
  const ownFlows = await app.row('我发起的').locator('b').innerText()
  await app.button('质量&安全').dblclick()
  await expect(app.heading('质量&安全')).toBeVisible()
  addRecord(server.world, { ...purchase('模板补料', '覆膜模板', 1, manager.id), by: foreman.id })
  await app.tap('返回')
  await expect(app.row('我发起的')).toContainText(String(Number(ownFlows) + 1))

  await app.row('合同登记 无权限').click()
  await page.getByLabel('申请理由').fill('要登记分包合同')
  server.spoil('/api/companyApplication/apply_app', { drop: true })
  await app.button('提交申请').dblclick()
  await expect(app.toast).toHaveText('提交成功')
  expect(server.world.rightRequests.filter(({ userId }) => userId === foreman.id)).toMatchObject([
    { reason: '要登记分包合同' },
  ])

  await chooseByHolding('费用报销', '取消常用')
  await expect(app.button('费用报销')).toBeHidden()
  await chooseByHolding('采购申请', '排序')
  await app.expectPage('workbench/worktableSet')
  await expect(app.screen).toContainText('采购申请')
  const asked = server.requests(CATALOG).length
  await app.tap('返回')
  await expect.poll(() => server.requests(CATALOG)).toHaveLength(asked + 1)

  await app.tab('工作台').click()
  await chooseByHolding('付款申请', '设为常用')
  await app.tab('首页').click()
  await expect(app.button('付款申请')).toBeVisible()
})

test('signed in elsewhere, the micro-app is left', async ({ app, otherApp, server }) => {
  await expect.poll(() => server.world.sockets.size).toBe(1)
  await otherApp.open()
  await otherApp.fillLogin(foreman)
  await otherApp.tap('登录')
  await expect.poll(() => app.deviceCalls('quitPage')).toHaveLength(1)
})

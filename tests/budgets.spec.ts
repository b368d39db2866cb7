import { budgetChangeOf } from '../service/areas/budgets/seed.ts'
import { addRecord } from '../service/areas/records/seed.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { decide, openTodo, openTodos, tickPeople } from './flowDriver.ts'
import { driveForms } from './formDriver.ts'

const { master, foreman } = DEMO_PEOPLE
const CHANGE = '/application/budget_change/save'
const LOST = '网络连接失败'

async function startFor(app: App, project: string, application: string) {
  await app.startAs(foreman)
  await app.tab('工作台').click()
  await app.tap('请选择项目')
  await app.row(project).click()
  await app.openApplication(application)
}

test("a budget change starts from the project's budget and, once it is approved, becomes the next one's start", async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  const forms = driveForms(app, page)
  const amount = app.field('预算金额')
  const own = { by: foreman.id, passes: Infinity }
  addRecord(
    server.world,
    budgetChangeOf(server.world, 1, { laowu: { 钢筋: 300.1 }, qita: { 办公费: 0.2 } }, own),
  )
  server.world.messages = []
  await openTodos(otherApp, master)
  await startFor(app, '望湖花园二期', '预算变更')
  await expect(amount).toHaveValue('300.30')

  await app.tap('新增材料')
  await app.expectPage('custom/listList2')
  await forms.pick('科目', '钢材')
  await app.field('小计').fill('12500')
  await app.tap('保存')
  await expect(amount).toHaveValue('12800.3')

  // The amount decides whether the general manager is asked.
  await amount.fill('10000000')
  await app.tap('添加成本核对人员')
  await tickPeople(app, '周建国')
  for (const fault of [{ refuse: { code: 0, msg: '系统繁忙' } }, { drop: true }] as const) {
    server.spoil(CHANGE, fault)
    await app.button('发起').dblclick()
    await app.confirm('drop' in fault ? LOST : '系统繁忙')
    await expect(amount).toHaveValue('10000000.00')
  }
  await app.button('发起').dblclick()
  await expect(app.screen.getByRole('article')).toContainText(['￥10,000,000.00', '￥300.30'])
  expect(server.requests(CHANGE)).toHaveLength(3)

  for (const node of ['成本核对', '总经理审批']) {
    await openTodo(otherApp, '望湖花园二期')
    await expect(otherApp.screen).toContainText('￥12,500.00')
    await decide(otherApp, '通过', node)
    await otherApp.expectPage('home/listDetail')
  }
  await expect(otherApp.screen.getByRole('article')).toHaveCount(0)
  await app.tab('发起').click()
  await expect(app.screen.getByRole('region', { name: '材料' })).toContainText('￥12,500.00')
  await expect(amount).toHaveValue('10000000.00')
})

test('an amount that was changed before a reload, and before an approver was added, still decides the route', async ({
  app,
  server,
}) => {
  const amount = app.field('预算金额')
  await startFor(app, '青岭中学体育馆', '预算变更')
  await app.tab('全部申请').click()
  await app.screen.getByRole('article').getByRole('button').click()
  await app.tap('修改')
  await amount.fill('10000000')
  await amount.blur()
  await app.reload()
  await app.tap('添加成本核对人员')
  await tickPeople(app, '周建国')
  await expect(amount).toHaveValue('10000000.00')
  await app.tap('保存')
  await app.tap('确定')
  await expect.poll(() => server.requests(CHANGE)).toHaveLength(1)
  expect(server.requests(CHANGE)[0]?.fields).toMatchObject({
    flow: expect.arrayContaining([expect.objectContaining({ node_id: 'budget_head' })]),
  })
})

test('a business plan keeps its amounts through a look at the list, and its departments must add up', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  const SAVE = '/application/operate_plan/save'
  const forms = driveForms(app, page)
  const month = (number: number) => app.field(`${number}月份计划金额`)
  await app.startAs(foreman)
  await app.openApplication('经营计划')
  for (let number = 1; number <= 12; number++) await month(number).fill(number < 3 ? `0.${number}` : '0')
  await app.tab('全部申请').click()
  await expect(app.screen.getByRole('article').first()).toBeVisible()
  await app.tab('发起').click()
  await expect(month(2)).toHaveValue('0.20')
  await page.getByRole('radio', { name: '季' }).click()
  await expect(app.field('一季度计划金额')).toBeEmpty()
  await page.getByRole('radio', { name: '月' }).click()
  await expect(month(1)).toHaveValue('0.10')

  await app.tap('部门：请选择')
  await app.screen.getByText('工程部', { exact: true }).click()
  await app.tap('确定')
  await app.field('工程部计划金额').fill('0.2')
  await app.tap('发起')
  await expect(app.toast).toHaveText('月度计划和部门计划金额不一致，请检查')
  await app.field('工程部计划金额').fill('0.3')
  await app.tap('增加一行')
  for (const title of ['计划年度', '登记日期']) {
    await forms.picker(title).click()
    await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  }
  server.spoil(SAVE, { refuse: { code: 0, msg: '系统繁忙' } })
  await app.button('发起').dblclick()
  await app.confirm('系统繁忙')
  await expect(month(1)).toHaveValue('0.10')
  await app.button('发起').dblclick()
  await expect(app.screen.getByRole('article').first()).toContainText('赵铁柱')
  expect(server.requests(SAVE)).toHaveLength(2)
  expect(server.world.records[0]?.main).toMatchObject({
    departmentPlan: [{ kemu: '工程部', jihuajine: '0.30' }],
  })
})

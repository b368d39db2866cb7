import { isDue, pass, repeal, startFlow, turnsOf } from '../service/areas/records/runFlow.ts'
import { contract, purchase } from '../service/areas/records/seed.ts'
import type { TestServer } from '../service/testServer.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { decide, FLOW, openTodo, openTodos, PASS, seedOnly, step, tickPeople, todo } from './flowDriver.ts'

const { master, manager, foreman, storekeeper } = DEMO_PEOPLE
const VIEW = '/api/companyApplication/approve'
const EDIT_LOG = '/api/form_record/set_record'
const LOST = '网络连接失败'

const crane = { ...contract('塔吊租赁', 'HT-9', '96000.00'), by: storekeeper.id }
const steel = { ...purchase('柱墙钢筋', '螺纹钢', 36, foreman.id), by: storekeeper.id }

const expectDone = (app: App) => expect(app.screen).toContainText('您已完成全部待办事项')

async function openAction(app: App, action: string) {
  await app.tap('更多')
  await app.tap(action)
  await app.expectPage('workbench/approvalTemplates')
}

async function actWith(app: App, action: string, person: string, reason?: string) {
  await openAction(app, action)
  await fillAction(app, action, person, reason)
}

async function fillAction(app: App, action: string, person: string, reason = '') {
  await app.row(/：请选择/).click()
  await tickPeople(app, person)
  await app.field(`${action}原因`).fill(reason)
  await app.button('提交').dblclick()
}

async function expectLog(app: App, ...lines: string[]) {
  await app.tab('流程日志').click()
  await expect(app.screen.getByRole('region', { name: '流程日志' }).getByRole('article')).toContainText(lines)
  await app.tab('流程审批').click()
}

test('a record passes an "and" node and an "or" node; each is asked at once, and the second is refused', async ({
  app,
  otherApp,
  server,
}) => {
  test.slow()
  const record = seedOnly(server, steel)
  await openTodos(app, foreman)
  await openTodos(otherApp, manager)
  await expectDone(otherApp)
  await openTodo(app, '柱墙钢筋')
  await expect(app.screen.locator('[aria-current=step]')).toContainText(/赵铁柱.*现场核实.*审批中/)
  await decide(app, '通过', '数量属实')
  await expectDone(app)

  await openTodo(otherApp, '柱墙钢筋')
  await expect(step(otherApp, '现场核实')).toContainText('意见：数量属实')
  await decide(otherApp, '通过')
  await expectDone(otherApp)

  for (const user of server.world.users) user.password ||= 'Other1234'
  await openTodos(app, storekeeper)
  await openTodos(otherApp, master)
  await openTodo(app, '柱墙钢筋')
  await expect(app.screen.locator('[aria-current=step]')).toContainText(/林晓雯\s*已审批.*孙丽华\s*审批中/)
  await expectDone(otherApp)
  await decide(app, '通过')
  await expectDone(app)

  await openTodo(otherApp, '柱墙钢筋')
  const colleague = turnsOf(server.world, record).filter(isDue).at(-1)
  if (colleague) pass(colleague, '')
  await decide(otherApp, '通过')
  await expect(otherApp.toast).toHaveText('该步骤已无需您处理')
  await expect(otherApp.screen.getByRole('banner')).toContainText('查看')
  await expect(otherApp.button('通过')).toBeHidden()
  await expect(otherApp.screen.getByRole('textbox')).toHaveCount(0)
  await expect(step(otherApp, '结束审批').getByRole('img', { name: '已审批' })).toBeVisible()
  await otherApp.tap('返回')
  await expectDone(otherApp)

  expect(record.status).toBe(100)
  expect(server.requests(PASS)).toHaveLength(3)
  // The app marks the to-do of each as handled.
  expect(server.requests('/ms/msg/status')).toHaveLength(4)
  expect([...server.requests(FLOW), ...server.requests(EDIT_LOG)]).toEqual([])
})

test('a changed amount goes along its new route, whatever fails on the way', async ({
  app,
  otherApp,
  server,
}) => {
  test.slow()
  const record = seedOnly(server, crane)
  record.main.project_sn = 'XM1101'
  await openTodos(app, manager)
  await openTodo(app, '塔吊租赁')
  await decide(app, '通过')
  await expect(app.toast).toHaveText('审批意见不可为空！')
  await app.tap('取消')

  server.spoil(FLOW, { drop: true })
  await app.field('合同金额').fill('120000')
  await app.field('合同金额').blur()
  await app.confirm(LOST)
  server.spoil(FLOW, { drop: true })
  await decide(app, '通过', '按实际台班调整')
  await app.confirm(LOST)
  expect(server.requests(PASS)).toEqual([])
  // The project of a flow decides who is asked.
  expect(server.requests(FLOW).at(-1)?.fields).toMatchObject({ project_sn: 'XM1101' })

  server.spoil(PASS, { drop: true })
  await decide(app, '通过')
  await app.confirm(LOST)
  await expect(app.field('合同金额')).toHaveValue(/120,?000\.00/)

  server.spoil(EDIT_LOG, { refuse: { code: 0, msg: '日志服务繁忙' } })
  await decide(app, '通过')
  await app.confirm('日志服务繁忙')
  await expectDone(app)
  expect(server.requests(PASS)).toHaveLength(2)
  expect(server.requests(EDIT_LOG)[0]?.fields).toMatchObject({
    data_id: record.id,
    content: [{ value: '120000.00' }],
  })

  await openTodos(otherApp, master)
  await openTodo(otherApp, '塔吊租赁')
  await expect(step(otherApp, '财务审核')).toContainText('意见：按实际台班调整')
  await otherApp.field('合同金额').fill('0')
  await decide(otherApp, '通过', '不再租赁')
  await expectDone(otherApp)
  expect(record).toMatchObject({ status: 100, main: { hetongjine: '0.00' } })

  await otherApp.tab('已处理').click()
  await openTodo(otherApp, '塔吊租赁')
  await otherApp.tab('修改日志').click()
  await expect(otherApp.screen.getByRole('region', { name: '修改日志' })).toContainText(/周建国.*合同金额/)
})

test('two people of one node change a record side by side, and the second reads it before a pass', async ({
  app,
  otherApp,
  server,
}) => {
  test.slow()
  const record = seedOnly(server, { ...steel, by: foreman.id, passes: 1 })
  for (const user of server.world.users) user.password ||= 'Other1234'
  await openTodos(app, manager)
  await openTodos(otherApp, storekeeper)
  await openTodo(app, '柱墙钢筋')
  await openTodo(otherApp, '柱墙钢筋')

  await app.tap('打开采购明细')
  await app.field('数量').fill('30')
  await app.goBack()
  await app.field('备注').fill('分两批进场')
  await decide(app, '通过')
  await expectDone(app)

  await otherApp.field('备注').fill('夜间进场')
  server.spoil(VIEW, { drop: true })
  await decide(otherApp, '通过', '同意')
  await otherApp.confirm(LOST)
  await decide(otherApp, '通过')
  await expect(otherApp.toast).toHaveText('内容已有变动，请核对后再次通过')
  expect(server.requests(PASS)).toHaveLength(1)
  await decide(otherApp, '通过')
  await expectDone(otherApp)
  expect(record).toMatchObject({
    main: { caigouzonge: '115800.00', beizhu: '夜间进场' },
    tables: { mingxi: [{ shuliang: '30.00', jine: '115800.00' }] },
  })
})

test('what was changed after an approver had opened it is read before it is passed', async ({
  app,
  server,
}) => {
  const record = seedOnly(server, crane)
  await openTodos(app, manager)
  await openTodo(app, '塔吊租赁')
  record.main.gongyingshang = '另一家租赁公司'
  await decide(app, '通过', '同意')
  await expect(app.toast).toHaveText('内容已有变动，请核对后再次通过')
  await expect(app.screen).toContainText('另一家租赁公司')
  expect(server.requests(PASS)).toEqual([])
  await decide(app, '通过', '同意')
  await expectDone(app)
})

test('an approver answers for what they change, and only for that', async ({ app, server }) => {
  const record = seedOnly(server, { ...crane, main: { ...crane.main, lianxidianhua: '未知' } })
  const form = server.world.applications.find(({ ca_id }) => ca_id === record.ca_id)?.form
  form?.approversEdit?.push('gongyingshang', 'lianxidianhua')
  await openTodos(app, manager)
  await openTodo(app, '塔吊租赁')
  const pass = () => decide(app, '通过', '同意')

  await app.field('合同金额').fill('')
  await pass()
  await expect(app.toast).toHaveText('合同金额不能为空！')
  await app.field('合同金额').fill('96000')
  await app.field('联系电话').fill('139')
  await pass()
  await expect(app.toast).toContainText('请正确输入【联系电话】')
  await app.field('联系电话').fill('未知')
  await pass()
  await expectDone(app)
  expect(server.requests(PASS)).toHaveLength(1)
})

test('a pass whose answer is lost is sent once and ends as such, and the log tells its correction', async ({
  app,
  server,
}) => {
  const record = seedOnly(server, crane)
  await openTodos(app, manager)
  await openTodo(app, '塔吊租赁')
  await app.field('合同金额').fill('96500')
  server.spoil(PASS, { drop: true, afterEffect: true })
  await decide(app, '通过', '同意')
  await expectDone(app)
  expect([record.status, server.requests(PASS).length]).toEqual([100, 1])
  expect(JSON.stringify(record.editLogs)).toContain('96500')
})

test('what was withdrawn meanwhile is no longer offered for a decision', async ({ app, server }) => {
  const record = seedOnly(server, crane)
  await openTodos(app, manager)
  await openTodo(app, '塔吊租赁')
  repeal(server.world, record)
  await actWith(app, '移办', '赵铁柱', '休假')
  await app.confirm('该步骤已处理')
  await app.tap('返回')
  await app.confirm('是否放弃本次操作')
  await expect(app.screen.getByRole('banner')).toContainText('查看')
  await expect(app.button('通过')).toBeHidden()
  await app.tap('返回')
  await expectDone(app)
})

test('a step that was decided at a PC is no longer offered once the phone is unlocked', async ({
  app,
  server,
}) => {
  const record = seedOnly(server, crane)
  await openTodos(app, manager)
  await openTodo(app, '塔吊租赁')
  await app.tap('通过')
  turnsOf(server.world, record)
    .filter(isDue)
    .forEach((turn) => pass(turn, ''))
  await app.lockAndUnlock()
  await expect(app.toast).toHaveText('该步骤已无需您处理')
  await expect(app.dialog).toBeHidden()
  await expect(app.button('通过')).toBeHidden()
  await app.tap('返回')
  await expectDone(app)
})

test('where the sender has begun the flow anew, its new to-do is at hand', async ({ app, server }) => {
  const record = seedOnly(server, crane)
  await openTodos(app, manager)
  await openTodo(app, '塔吊租赁')
  startFlow(server.world, record, {})
  await decide(app, '通过', '同意')
  await app.confirm('流程不存在')
  await app.expectPage('home/listDetail')
  await openTodo(app, '塔吊租赁')
  await decide(app, '通过', '同意')
  await expectDone(app)
  expect(record.status).toBe(100)
})

test('a step is deferred, countersigned after and before, sent to read and handed over', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  seedOnly(server, crane)
  await openTodos(app, manager)
  await openTodos(otherApp, foreman)
  await openTodo(app, '塔吊租赁')
  server.spoil('/api/runFlow/defer', { refuse: { code: 0, msg: '系统繁忙' } })
  await decide(app, '暂缓', '等报价')
  await app.confirm('系统繁忙')
  await decide(app, '暂缓')
  await page.waitForFunction(() => document.querySelector('[data-page$=listDetail]:not([inert])'))
  // The toast still shows, and takes no tap on the next to-do.
  await todo(app, '塔吊租赁').click({ force: true })
  await expect(step(app, '财务审核')).toContainText('暂缓，等报价')

  await app.field('合同金额').fill('95000')
  server.spoil('/api/runFlow/after', { drop: true, afterEffect: true })
  await actWith(app, '后加签', '周建国', '请领导过目')
  await expect(step(app, '财务审核下一步')).toContainText(/周建国.*未审批/)
  await expect(app.field('合同金额')).toHaveValue(/95,?000\.00/)

  await app.tap('更多')
  await app.tap('前加签')
  await app.confirm('表单中的修改将不会被保留')
  await fillAction(app, '前加签', '赵铁柱')
  await expectDone(app)
  await openTodo(otherApp, '塔吊租赁')
  await expect(otherApp.screen.locator('[aria-current=step]')).toContainText('财务审核上一步')
  await decide(otherApp, '通过', '现场需要')

  await openTodo(app, '塔吊租赁')
  await actWith(app, '送阅', '孙丽华')
  await app.expectPage('home/listDetail')
  await openTodo(app, '塔吊租赁')
  await expect(step(app, '送阅')).toContainText(/孙丽华.*未阅读/)

  await actWith(app, '移办', '赵铁柱')
  await expect(app.toast).toHaveText('请填写移办原因！')
  await app.field('移办原因').fill('休假')
  await app.button('提交').dblclick()
  await expectDone(app)
  await openTodo(otherApp, '塔吊租赁')
  await expect(step(otherApp, '财务审核')).toContainText(/林晓雯\s*已移办.*赵铁柱\s*审批中.*意见：休假/)
  await expectLog(
    otherApp,
    '暂缓了审批：等报价',
    '后加签给周建国：请领导过目',
    '前加签给赵铁柱',
    '送阅至孙丽华',
    '移办给赵铁柱：休假',
  )
  const counts = ['defer', 'after', 'before', 'read', 'turn'].map(
    (name) => server.requests(`/api/runFlow/${name}`).length,
  )
  expect(counts).toEqual([2, 1, 1, 1, 1])
})

test('a rejection goes to the node that was tapped, also when the user hurries back', async ({
  app,
  otherApp,
  server,
}) => {
  const record = seedOnly(server, { ...steel, passes: 3 })
  for (const node of record.flow.slice(1, 3)) node.step_name = '审核'
  await openTodos(app, master)
  await openTodos(otherApp, manager)
  await openTodo(app, '柱墙钢筋')
  await openAction(app, '驳回')
  await app.tap('提交')
  await expect(app.toast).toHaveText('请先选择要驳回至哪里！')
  await app.row('驳回至').click()
  await expect(app.screen.getByRole('radio')).toHaveText(['发起人', '审核（1）', '审核（2）'])
  await app.screen.getByRole('radio').last().click()
  await app.field('驳回原因').fill('单价偏高')
  let answer: (value?: unknown) => void = () => undefined
  server.spoil('/api/runFlow/back', { delay: new Promise((resolve) => (answer = resolve)) })
  await app.button('提交').dblclick()
  await app.goBack()
  await expect(app.toast).toContainText('正在处理')
  await app.goBack()
  await app.expectPage('home/examine')
  answer()
  await expect(app.screen.getByRole('banner')).toContainText('查看')
  await app.tap('返回')
  await expectDone(app)
  expect(server.requests('/api/runFlow/back')).toMatchObject([{ fields: { back_node_id: 'purchase_joint' } }])

  await otherApp.screen
    .getByRole('article')
    .filter({ has: otherApp.screen.page().getByRole('img', { name: '未读' }) })
    .first()
    .click()
  await expect(step(otherApp, '领导审批').first()).toContainText(/已驳回.*意见：单价偏高/)
  await expectLog(otherApp, '周建国 驳回至【审核】：单价偏高')
})

/** The page is loaded anew while the server takes what it sends. */
async function submitUnnoticed(app: App, server: TestServer, path: string) {
  server.spoil(path, { delay: new Promise(() => undefined), afterEffect: true })
  await app.tap('提交')
  await expect.poll(() => server.requests(path)).toHaveLength(1)
  await app.reload()
}

test('a countersign that has arrived unnoticed is told of before others are asked, too', async ({
  app,
  server,
}) => {
  seedOnly(server, crane)
  await openTodos(app, manager)
  await openTodo(app, '塔吊租赁')
  await openAction(app, '后加签')
  await app.row(/：请选择/).click()
  await tickPeople(app, '赵铁柱')
  await submitUnnoticed(app, server, '/api/runFlow/after')

  await app.tap('清除后加签人')
  await fillAction(app, '后加签', '周建国')
  await expect(app.dialog).toContainText('可能已保存')
  await app.tap('再提交')
  await expect(step(app, '财务审核下一步')).toContainText(['周建国', '赵铁柱'])
})

test('a rejection that has arrived unnoticed is told of before another is tried', async ({ app, server }) => {
  const record = seedOnly(server, { ...steel, passes: 3 })
  await openTodos(app, master)
  await openTodo(app, '柱墙钢筋')
  await openAction(app, '驳回')
  await app.row('驳回至').click()
  await app.screen.getByRole('radio').first().click()
  await submitUnnoticed(app, server, '/api/runFlow/back')

  await app.tap('驳回至：发起人')
  await app.screen.getByRole('radio').last().click()
  await app.tap('提交')
  await expect(app.dialog).toContainText('可能已保存')
  await app.tap('不用了')
  expect(record.log.map(({ msg }) => msg).filter((msg) => msg.includes('驳回至'))).toEqual([
    '周建国 驳回至【发起人】',
  ])
})

test('a to-do that does not open is handled only when the server has refused it', async ({ app, server }) => {
  seedOnly(server, crane)
  await openTodos(app, manager)
  server.spoil(VIEW, { garble: true })
  await todo(app, '塔吊租赁').click()
  await app.confirm('错误')
  await app.expectPage('home/listDetail')
  expect(server.requests('/ms/msg/status')).toEqual([])

  server.spoil(VIEW, { refuse: { code: 0, msg: '流程已撤销' } })
  await todo(app, '塔吊租赁').click()
  await app.confirm('流程已撤销')
  await expectDone(app)
})

test('a page opened from my flows marks no message', async ({ app, server }) => {
  seedOnly(server, crane)
  await openTodos(app, manager)
  await app.tap('返回')

  await app.openFromMe('我的流程')
  await app.tab('由我审批').click()
  await openTodo(app, '塔吊租赁')
  await decide(app, '通过', '同意')
  await app.expectPage('mine/process')
  await expect(app.screen.getByRole('article')).toContainText('已完成')
  expect(server.requests('/ms/msg/read')).toEqual([])
  expect(server.requests('/ms/msg/status')).toEqual([])
})

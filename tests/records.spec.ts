import { sendMessage } from '../service/post.ts'
import { addRecord, expense, purchase } from '../service/areas/records/seed.ts'
import { isDue, pass, reject, turnsOf } from '../service/areas/records/runFlow.ts'
import { discard } from '../service/areas/records/savedRecords.ts'
import type { TestServer } from '../service/testServer.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { decide, FLOW, openTodo, openTodos, seedOnly, step, tickPeople } from './flowDriver.ts'
import { driveForms, lastSave, SAVE, saveEdit } from './formDriver.ts'
import { qrPicture } from './pictures.ts'

const { master, manager, foreman, storekeeper } = DEMO_PEOPLE
const LIST = '/api/companyApplication/list'
const LOST = '网络连接失败'
const BUSY = { refuse: { code: 0, msg: '系统繁忙' } }

const cards = (app: App) => app.screen.getByRole('article')
const card = (app: App, words: string) => cards(app).filter({ hasText: words })

async function openList(app: App, person: typeof master, name: string) {
  await app.startAs(person)
  await app.openRecords(name)
  await expect(cards(app).first()).toBeVisible()
}

async function openRecord(app: App, title: string) {
  await app.button(title).click()
  await expect(step(app, '发起人')).toBeAttached()
}

test('Back asks before it drops what was entered, and so does "清空"', async ({ app, os }) => {
  await app.startAs(foreman)
  await app.openApplication('采购申请')
  // By now the form holds what the server and its script have put there.
  await expect(app.screen).toContainText('0.00')
  // What was taken back is not lost either.
  for (const text of ['垫层', '']) await app.field('采购事由').fill(text)
  await app.goBack()
  await app.expectPage('index')

  await app.openApplication('采购申请')
  await app.tap('打开采购明细')
  await app.tap('增加一行')
  await app.field('数量').fill('5')
  await app.tap('清空')
  await app.tap('取消')
  await app.goBack()
  await app.expectPage('workbench/indexForm')
  for (let time = 0; time < 3; time++) {
    await app.goBack()
    await expect(app.dialog).toContainText('是否放弃本次操作')
    await (os === 'ios' ? app.tap('取消') : app.goBack())
    await expect(app.dialog).toBeHidden()
  }
  await app.tap('返回')
  await app.tap('取消')

  await app.tap('打开采购明细')
  await expect(app.field('数量')).toHaveValue('5.00')
  await app.tap('操作')
  await app.tap('清空内容')
  await app.confirm('确认清空吗？')
  await expect(app.screen).toContainText('第1行/共1行')
  await app.tap('返回')
  await app.tap('返回')
  await app.confirm('是否放弃本次操作')
  await app.expectPage('index')
})

test('what was entered survives a reload, also one in the middle of a save', async ({
  app,
  page,
  server,
}) => {
  const forms = driveForms(app, page)
  await app.startAs(foreman)
  await app.openApplication('采购申请')
  await forms.pick('项目名称', '望湖花园二期')
  await forms.fillPurchase()
  await app.reload()

  await expect(app.field('采购事由')).toHaveValue('地库垫层')
  await app.tap('添加现场核实人员')
  await tickPeople(app, '周建国')
  server.spoil(SAVE, { delay: new Promise(() => {}), afterEffect: true })
  await app.tap('发起')
  await expect.poll(() => server.requests(SAVE)).toHaveLength(1)
  await app.reload()
  await expect(app.field('采购事由')).toHaveValue('地库垫层')
  await app.tap('发起')
  await expect(card(app, '地库垫层')).toContainText('2850.00')
  await app.tab('发起').click()
  await expect(app.field('采购事由')).toHaveValue('')
})

test('a purchase is filled, sent, changed and passed, and found again, whatever fails on the way', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  const forms = driveForms(app, page)
  server.world.messages = []
  await openTodos(otherApp, master)
  await app.startAs(foreman)
  await app.tab('工作台').click()
  server.spoil('/api/project/list', BUSY)
  await app.tap('请选择项目')
  await app.confirm('系统繁忙')
  await app.tap('重试')
  await app.row('望湖花园二期').click()
  await app.expectPage('index')

  server.spoil('/api/companyApplication/getApp', { drop: true })
  await app.openApplication('采购申请')
  await app.confirm(LOST)
  await app.tap('重试')
  await expect(forms.picker('项目名称')).toContainText('望湖花园二期')
  await forms.fillPurchase()
  await app.choosePicture('添加附件', qrPicture('现场'))
  await expect(app.button('删除picture')).toBeVisible()
  await app.tap('添加现场核实人员')
  await tickPeople(app, '周建国')

  await app.tab('全部申请').click()
  await expect(app.button('移除望湖花园二期')).toBeVisible()
  await expect(app.screen).toContainText('哎呀,是空的~')
  await app.tab('发起').click()
  await app.screen.getByRole('switch', { name: '加急' }).click()
  for (const fault of [BUSY, { drop: true }] as const) {
    server.spoil(SAVE, fault)
    await app.button('发起').dblclick()
    await app.confirm('drop' in fault ? LOST : '系统繁忙')
    await expect(app.field('采购事由')).toHaveValue('地库垫层')
  }
  await app.button('发起').dblclick()
  await expect(card(app, '地库垫层')).toContainText('2850.00')
  expect(server.requests(SAVE)).toHaveLength(3)
  expect(server.world.records[0]).toMatchObject({ isUrgent: true, main: { project_sn: 'XM1102' } })

  await openTodo(otherApp, '地库垫层')
  await otherApp.field('备注').fill('分两批进场')
  await decide(otherApp, '通过', '属实')
  await otherApp.expectPage('home/listDetail')
  await openTodo(otherApp, '地库垫层')
  await decide(otherApp, '通过')
  await otherApp.expectPage('home/listDetail')

  await app.tab('发起').click()
  await expect(app.field('采购事由')).toBeEmpty()
  await expect(step(app, '现场核实')).toContainText('周建国')
  await expect(app.screen.getByRole('switch', { name: '加急' })).toBeChecked()
  server.spoil(LIST, { drop: true })
  await app.tab('全部申请').click()
  await app.confirm(LOST)
  await app.tab('发起').click()
  await app.tab('全部申请').click()
  await expect(card(app, '地库垫层')).toContainText('已审')
  server.spoil('/api/companyApplication/edit', { drop: true })
  await app.tap('地库垫层')
  await app.confirm(LOST)
  await app.tap('重试')
  await expect(step(app, '现场核实')).toContainText('意见：属实')
  await expect(app.button('修改')).toBeHidden()
  await app.tab('流程日志').click()
  await expect(app.screen).toContainText('周建国 通过了【领导审批】')
  await app.tab('修改日志').click()
  await expect(app.screen.getByRole('region', { name: '修改日志' })).toContainText(/周建国.*备注.*分两批进场/)
})

test('a choice that is not required can be taken back', async ({ app, page }) => {
  const forms = driveForms(app, page)
  await app.startAs(foreman)
  await app.openApplication('付款申请')
  await forms.pick('付款类型', '劳务款')
  await expect(forms.picker('付款类型')).toHaveText('劳务款')
  await forms.pick('付款类型', '清空')
  await expect(forms.picker('付款类型')).not.toHaveText('劳务款')
})

test('an amount that is typed just before "发起" decides the route, and without its flow nothing is sent', async ({
  app,
  page,
  server,
}) => {
  const forms = driveForms(app, page)
  await app.startAs(foreman)
  await app.openApplication('付款申请')
  await forms.pick('项目名称', '云杉路综合管廊')
  await app.field('收款单位').fill('宏达钢材')
  await app.field('款项用途').fill('钢筋款')
  await app.field('付款金额').fill('100')
  await expect
    .poll(() => server.requests(FLOW).at(-1)?.fields)
    .toMatchObject({ flow_condition: { jine: '100' } })

  server.spoil(FLOW, { drop: true })
  await app.field('付款金额').fill('50000')
  await app.tap('发起')
  await app.confirm(LOST)
  expect(server.requests(SAVE)).toEqual([])
  await app.tap('发起')
  await expect(card(app, '宏达钢材')).toBeVisible()
  expect(server.world.records[0]?.flow.map(({ step_name }) => step_name)).toEqual([
    '发起人',
    '财务审核',
    '总经理审批',
  ])
  await app.tab('发起').click()
  await expect(step(app, '财务审核')).toBeVisible()
  await expect(step(app, '总经理审批')).toBeHidden()
})

test('a pasted price counts whole, for the approvers too, and a pasted text that is too long is not cut unseen', async ({
  app,
  page,
  server,
}) => {
  const forms = driveForms(app, page)
  await app.startAs(foreman)
  await app.openApplication('采购申请')
  await forms.pick('项目名称', '云杉路综合管廊')
  await forms.fillPurchase({ 数量: '100', 单价: ' 1,200.50' })
  await app.field('备注').evaluate((input) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', '字'.repeat(201))
    input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  })
  await expect(app.toast).toHaveText('最多输入200个字，超出部分未填入')
  await app.tap('添加现场核实人员')
  await tickPeople(app, '周建国')
  await app.tap('发起')
  await expect(card(app, '地库垫层')).toContainText('120050.00')
  expect(server.world.records[0]?.flow.map(({ step_name }) => step_name)).toContain('物资财务会签')
})

test('a record for another project than the current one is found in the list', async ({
  app,
  page,
  server,
}) => {
  const forms = driveForms(app, page)
  await app.startAs(foreman)
  await app.tab('工作台').click()
  await app.tap('请选择项目')
  await app.row('望湖花园二期').click()
  await app.openRecords('机械台班')
  await expect(app.button('移除望湖花园二期')).toBeVisible()
  await app.tab('发起').click()
  // The project of a flow decides who is asked.
  expect(server.requests(FLOW)[0]?.fields).toMatchObject({ project_sn: 'XM1102' })
  await forms.pick('项目名称', '云杉路综合管廊')
  await app.field('机械名称').fill('摊铺机')
  await app.tap('发起')
  await expect(card(app, '摊铺机')).toBeVisible()
  await expect(app.button('移除云杉路综合管廊')).toBeVisible()
})

test('a record is modified with and without a new flow, and voided', async ({ app, server }) => {
  test.slow()
  const record = seedOnly(server, { ...purchase('楼梯模板', '覆膜模板', 80, manager.id), by: foreman.id })
  const lastFlow = () => (server.requests(SAVE).at(-1)?.fields as { flow?: unknown }).flow
  await openList(app, foreman, '采购申请')
  await openRecord(app, '楼梯模板')
  await app.tap('修改')
  await app.field('采购事由').fill('楼梯间模板')
  await expect(step(app, '现场核实')).toContainText('林晓雯')
  // Meanwhile, on another phone:
  record.main.beizhu = '分两批进场'
  server.spoil('/api/form_record/set_record', BUSY)
  await saveEdit(app)
  await app.confirm('系统繁忙')
  await expect(app.button('楼梯间模板')).toBeVisible()
  expect([server.requests(SAVE).length, lastFlow()]).toEqual([1, undefined])
  expect(record.main).toMatchObject({ beizhu: '分两批进场' })

  await openRecord(app, '楼梯间模板')
  await app.tap('修改')
  await app.tap('移除林晓雯')
  server.spoil(SAVE, BUSY)
  // The record is read before the save, and again after its failure, which stays the only one that is told.
  for (const fault of [{}, { drop: true }] as const) server.spoil('/api/companyApplication/edit', fault)
  await saveEdit(app)
  await app.confirm('系统繁忙')
  await app.tap('添加现场核实人员')
  await tickPeople(app, '孙丽华')
  await saveEdit(app)
  await app.expectPage('workbench/indexForm')
  expect(record.flow[1]?.steps).toMatchObject([{ userId: storekeeper.id, status: 0 }])

  await openRecord(app, '楼梯间模板')
  await app.tap('作废')
  server.spoil('/api/companyApplication/repeal', { drop: true })
  await app.button('确定').dblclick()
  await app.expectPage('workbench/indexForm')
  await expect(card(app, '楼梯间模板')).toContainText('作废')
  expect(server.requests('/api/companyApplication/repeal')).toHaveLength(2)
})

test('a record that an approver passes while its page is open can only be read', async ({ app, server }) => {
  const record = seedOnly(server, { ...purchase('楼梯模板', '覆膜模板', 80, manager.id), by: foreman.id })
  await openList(app, foreman, '采购申请')
  await openRecord(app, '楼梯模板')
  function passNext() {
    for (const turn of turnsOf(server.world, record).filter(isDue)) pass(turn, '')
  }
  passNext()
  await app.tap('修改')
  await expect(app.toast).toHaveText('该数据已不能修改')
  await expect(app.screen).toContainText('已审批')
  await expect(app.button('修改')).toBeHidden()
  passNext()
  await app.lockAndUnlock()
  await expect(step(app, '领导审批')).toContainText('已审批')
})

test('whoever is to decide is asked again after a correction from the list, and after a restored deletion', async ({
  app,
  otherApp,
  server,
}) => {
  test.slow()
  const steel = purchase('柱墙钢筋', '螺纹钢', 36, foreman.id)
  const record = seedOnly(server, { ...steel, by: manager.id, isUrgent: true })
  const turn = turnsOf(server.world, record).find(isDue)
  const start = record.flow[0]
  if (turn && start) reject(turn, start, '请补充用途')
  server.world.messages = []

  await openList(app, manager, '采购申请')
  await openRecord(app, '柱墙钢筋')
  await app.tap('修改')
  await app.field('采购事由').fill('三层柱墙钢筋')
  await saveEdit(app)
  await openTodos(otherApp, foreman)
  await expect(card(otherApp, '三层柱墙钢筋')).toContainText('加急')

  discard(server.world, record)
  await card(otherApp, '三层柱墙钢筋').getByRole('button').click()
  await otherApp.confirm('错误')
  await otherApp.expectPage('home/listDetail')
  await expect(card(otherApp, '三层柱墙钢筋')).toBeHidden()
  await app.tap('返回')
  await app.openFromMe('回收站')
  await app.tap('恢复')
  await app.screen.getByRole('checkbox').first().click()
  await app.tap('确定')
  await openTodo(otherApp, '三层柱墙钢筋')
})

test('a half-changed record survives a reload, and so does what others have changed meanwhile', async ({
  app,
  server,
}) => {
  const { main, tables, ...rest } = purchase('管廊外墙', '防水卷材', 240, '102')
  // Rounded by agreement. On the page of rows, the script would compute another amount.
  const jine = '50000.00'
  const rounded = {
    main: { ...main, caigouzonge: jine },
    tables: { mingxi: tables.mingxi.map((row) => ({ ...row, jine })) },
  }
  seedOnly(server, { ...rest, ...rounded, by: foreman.id })
  await openList(app, foreman, '采购申请')
  await openRecord(app, '管廊外墙')
  await app.tap('修改')
  await app.field('备注').fill('请尽快')
  Object.assign(server.world.records[0]?.main ?? {}, { shiyou: '管廊内墙' })
  await app.reload()
  await expect(app.field('采购事由')).toHaveValue('管廊内墙')
  await saveEdit(app)
  await expect.poll(() => server.requests(SAVE)).toHaveLength(1)
  expect(lastSave(server)).toMatchObject({
    shiyou: '管廊内墙',
    beizhu: '请尽快',
    caigouzonge: jine,
    mingxi: { rowData: [{ jine }] },
  })
})

test('a stored 0 is shown and saved, not the default', async ({ app, server }) => {
  const main = { jixie: '挖掘机', riqi: '2026-05-01', taiban: 0 }
  seedOnly(server, { app_name: '机械台班', by: foreman.id, main })
  await openList(app, foreman, '机械台班')
  await openRecord(app, '挖掘机')
  await app.tap('修改')
  await saveEdit(app)
  await app.expectPage('workbench/indexForm')
  expect(lastSave(server)).toMatchObject(main)
})

test('records are searched by each kind of criterion; a chip removes its own, and a closed drawer forgets', async ({
  app,
  page,
  server,
}) => {
  const drawer = page.getByRole('dialog', { name: '列表搜索' })
  async function search(fill: () => Promise<unknown>, ...titles: string[]) {
    await app.tap('搜索')
    await fill()
    await drawer.getByRole('button', { name: '确定' }).click()
    await expect(cards(app)).toContainText(titles)
    await expect(cards(app)).toHaveCount(titles.length)
  }
  await openList(app, foreman, '采购申请')
  await search(() => drawer.getByText('钢材').click(), '三层柱墙钢筋', '地下室底板钢筋')
  await search(() => drawer.getByRole('textbox', { name: '采购事由' }).fill('地下室'), '地下室底板钢筋')
  await app.tap('搜索')
  await app.tap('重置')
  await app.goBack()
  await search(() => Promise.resolve(), '地下室底板钢筋')
  await app.tap('移除地下室')
  await expect(cards(app)).toHaveCount(2)
  await app.tap('返回')

  addRecord(server.world, { ...expense('今天的打车费', '车辆费', '86.00'), by: foreman.id }).main.faqirq =
    '2099-01-01'
  await app.openRecords('费用报销')
  await search(() => drawer.getByRole('textbox', { name: '报销金额下限' }).fill('1,000'), '赴上海')
  await app.tap('移除大于1000')
  async function takePresent() {
    await drawer.getByRole('button', { name: '起始时间' }).first().click()
    await page
      .getByRole('dialog')
      .last()
      .getByRole('button', { name: /^确[定认]$/ })
      .click()
  }
  await search(takePresent, '今天的打车费')
  await app.tap('返回')

  // This month's plan. Days would not find it, since "2026-12" comes before "2026-12-01".
  server.world.records = server.world.records.filter(({ main }) => main.benyueyingshoukuan).slice(0, 1)
  await app.openRecords('资金计划')
  await search(takePresent, '本月应收款')
})

test('a list pages past a failure; records are deleted in a batch, and one is restored from its page', async ({
  app,
  server,
}) => {
  server.world.records = []
  server.world.recycled = []
  for (let count = 1; count <= 12; count++)
    addRecord(server.world, { ...purchase(`材料${count}号`, '安全网', 1, manager.id), by: foreman.id })
  await openList(app, foreman, '采购申请')
  server.spoil(LIST, { drop: true })
  await cards(app).last().scrollIntoViewIfNeeded()
  await app.confirm(LOST)
  await app.tap('加载失败，点击重试')
  await expect(cards(app)).toHaveCount(12)

  await app.button('操作').dblclick()
  await expect(app.toast).toBeEmpty()
  await app.tap('删除')
  await expect(app.toast).toHaveText('请选择需要删除的数据!')
  await app.tap('全选')
  await app.screen.getByRole('checkbox', { name: '材料12号' }).click()
  await expect(app.screen.getByRole('banner')).toContainText('已选11个')
  await app.tap('删除')
  await app.button('确认').dblclick()
  await expect(cards(app)).toHaveText([/材料12号/])
  await app.tap('取消')
  await app.tap('返回')

  await app.openFromMe('回收站')
  await app.row('材料3号').click()
  await app.tab('修改日志').click()
  await expect(app.screen).toContainText('将该表单删除了')
  await app.tap('恢复')
  await app.confirm('确定要恢复该流程吗？')
  await app.expectPage('mine/process')
  await expect(card(app, '材料3号')).toBeHidden()
  expect(server.world.records.map(({ main }) => main.shiyou)).toEqual(['材料12号', '材料3号'])
})

test('a deletion or voiding that has arrived unseen is refused when it goes out again, and the list tells', async ({
  app,
  server,
}) => {
  const lost = { drop: true, afterEffect: true } as const
  server.world.records = []
  for (const title of ['安全网', '模板'])
    addRecord(server.world, { ...purchase(title, '安全网', 1, manager.id), by: foreman.id })
  await openList(app, foreman, '采购申请')
  await app.tap('操作')
  await app.screen.getByRole('checkbox', { name: '模板' }).click()
  server.spoil('/api/companyApplication/delete', lost)
  await app.tap('删除')
  await app.confirm('确认删除吗？')
  await app.confirm('数据不存在')
  await expect(cards(app)).toHaveText([/安全网/])
  await app.tap('取消')

  await openRecord(app, '安全网')
  server.spoil('/api/companyApplication/repeal', lost)
  await app.tap('作废')
  await app.tap('确定')
  await app.confirm('已不能修改或作废')
  await app.tap('返回')
  await expect(cards(app)).toContainText('作废')
})

test('an attachment is viewed, downloaded and deleted from its menu, and its record stays in the list', async ({
  app,
  page,
  server,
}) => {
  await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
  const choose = (item: string) => page.getByRole('menuitem', { name: item }).click()
  const openMenu = () => card(app, '塔吊租赁合同').getByRole('button', { name: '操作' }).click()
  await openList(app, master, '合同登记')
  await expect(card(app, '塔吊租赁合同')).toContainText('塔吊租赁合同.txt')
  await openMenu()
  await choose('查看')
  await expect.poll(() => app.deviceCalls('openWebPage')).toHaveLength(1)
  await choose('下载')
  await expect.poll(() => app.deviceCalls('openUrl')).toHaveLength(1)
  await openMenu()
  await choose('删除')
  await app.confirm('确认删除文件？')
  await expect(card(app, '塔吊租赁合同').getByRole('button', { name: '操作' })).toBeHidden()
  await openRecord(app, '塔吊租赁合同')
  await app.tap('返回')
  await expect
    .poll(() => server.requests('/api/form_record/set_record'))
    .toMatchObject([
      { fields: { content: [{ type: 'File', title: '移交文件', dels: [{ title: '塔吊租赁合同' }] }] } },
    ])

  await app.screen.getByRole('banner').getByRole('button', { name: '操作' }).click()
  await app.confirm('勾选删除会将对应申请单据全部删除')
})

test('a message shows its record with the reply; a link can only look', async ({ app, server }) => {
  const message = server.world.messages.find(
    ({ userId, record }) => userId === foreman.id && record.type === 'reply',
  )?.record
  const { ca_id = '', skip_id = '' } = message ?? {}
  const unread = sendMessage(server.world, foreman.id, 'project', {
    company_id: '11',
    type: 'reply',
    title: '请查收',
    url: message?.url,
    ca_id,
    skip_id,
  })
  await app.startAs(foreman)
  await app.row('项目消息').click()
  await app.expectPage('home/listDetail')
  await app.row('请查收').click()
  await expect(app.screen.getByRole('region', { name: '整改回复' })).toContainText('已补装防护栏杆')
  await expect.poll(() => unread.is_read).toBe(1)

  await app.open(
    `#/pages/workbench/details?type=look&ca_id=${ca_id}&id=${skip_id}&pageDataType=depositDe&recycleId=1`,
  )
  await expect(step(app, '发起人')).toBeAttached()
  await expect(app.button('恢复')).toHaveCount(0)
})

const shipmentOf = ({ world }: TestServer) => world.shipments.find(({ companyId }) => companyId === '11')

/** A message opens an application whose form a shipment has filled. */
async function openShipment(app: App, server: TestServer) {
  const ca_id = server.world.applications.find(({ app_name }) => app_name === '机械台班')?.ca_id
  const storageData = {
    list: [],
    from: { id: shipmentOf(server)?.id, project_name: '东塘河', jixie: '压路机' },
  }
  const url = `/pages/workbench/indexForm?data=${JSON.stringify({ ca_id, name: '入库登记', storageData })}`
  sendMessage(server.world, foreman.id, 'backlog', { company_id: '11', title: '请登记', url })
  await openTodos(app, foreman)
  await app.row('请登记').click()
}

test('a shipment prefills its record; a save whose answer is lost is sent once, and ends as such', async ({
  app,
  server,
  os,
}) => {
  test.fail(os !== undefined, 'For servers of another origin the engine sends it again; see docs/phones.md')
  await openShipment(app, server)
  server.spoil(SAVE, { drop: 'unanswered', afterEffect: true })
  await app.tap('发起')
  await app.expectPage('index')
  expect(server.requests(SAVE)).toMatchObject([{ fields: { supply_id: shipmentOf(server)?.id } }])
  expect(lastSave(server).source_prj_name).toBe('东塘河')
})

test('Back during a save stays once, so that a failure loses nothing, and leaves then', async ({
  app,
  page,
  server,
}) => {
  let release = () => {}
  const startSave = async () => {
    server.spoil(SAVE, { ...BUSY, delay: new Promise<void>((go) => (release = go)) })
    await app.tap('发起')
    await expect(page.getByRole('progressbar')).toBeVisible()
  }
  await openShipment(app, server)
  await startSave()
  await app.goBack()
  await expect(app.toast).toContainText('正在处理')
  release()
  await app.confirm('系统繁忙')
  await expect(app.field('机械名称')).toHaveValue('压路机')

  await startSave()
  // The arrow lies under the mask, and works all the same.
  const arrow = app.button('返回')
  await arrow.click({ force: true })
  await expect(app.toast).toContainText('正在处理')
  await arrow.click({ force: true })
  await app.expectPage('home/listDetail')
  release()
})

test('a late answer need not be waited for: Back asks first, and the record shows the change when it arrives', async ({
  app,
  page,
  server,
}) => {
  server.world.records = []
  addRecord(server.world, { ...purchase('安全网', '安全网', 1, manager.id), by: foreman.id })
  await page.clock.install()
  await openList(app, foreman, '采购申请')
  await openRecord(app, '安全网')
  await app.tap('修改')
  await app.field('采购事由').fill('密目网')
  let release = () => {}
  server.spoil(SAVE, { delay: new Promise<void>((go) => (release = go)) })
  await saveEdit(app)
  await expect.poll(() => server.requests(SAVE)).toHaveLength(1)
  await page.clock.fastForward(20_000)
  await expect(app.toast).toContainText('服务器响应较慢')
  await app.button('返回').click({ force: true })
  await app.confirm('仍可能提交成功')
  await expect(app.toast).toBeEmpty()
  await expect(app.button('修改')).toBeVisible()
  await expect(app.screen).not.toContainText('密目网')
  release()
  await expect(app.screen).toContainText('密目网')
  await page.clock.fastForward(2000)
  await expect(app.button('修改')).toBeVisible()
})

test.describe('on a phone that is held sideways', () => {
  test.use({ viewport: { width: 844, height: 390 } })

  test('the keyboard leaves what is typed in sight, and the button in reach', async ({ app, page }) => {
    await app.startAs(foreman)
    await app.openApplication('采购申请')
    const reason = app.field('采购事由')
    await reason.click()
    await page.setViewportSize({ width: 844, height: 214 })
    for (const part of [reason, app.button('发起')]) {
      await part.scrollIntoViewIfNeeded()
      await expect(part).toBeInViewport({ ratio: 1 })
    }
  })
})

import { askForApplication } from '../service/areas/applications/rightRequests.ts'
import { hasRight } from '../service/areas/applications/world.ts'
import { askToJoin } from '../service/areas/companies/joinRequests.ts'
import { findMembership } from '../service/areas/companies/world.ts'
import { addRecord, expense } from '../service/areas/records/seed.ts'
import { isDue, pass, turnsOf } from '../service/areas/records/runFlow.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { openTodo, openTodos, step, todo } from './flowDriver.ts'

const { master, manager, foreman, storekeeper, newcomer, otherMaster } = DEMO_PEOPLE
const MY_FLOWS = '/api/myFlow/flow'
const LOST = '网络连接失败'

const cards = (app: App) => app.screen.getByRole('article')
const card = (app: App, words: string) => cards(app).filter({ hasText: words })

test('my flows page past a failure, keep each tab, show what was read, and filter', async ({
  app,
  page,
  server,
}) => {
  const { world } = server
  world.records = world.records.filter(({ userId }) => userId !== foreman.id)
  for (let count = 0; count < 24; count++)
    addRecord(world, { ...expense(`报销${count}号`, '办公费', '10.00'), by: foreman.id, passes: count % 2 })
  await app.startAs(foreman)
  await app.openFromMe('我的流程')
  await expect(cards(app)).toHaveCount(10)
  server.spoil(MY_FLOWS, { drop: true })
  await cards(app).last().scrollIntoViewIfNeeded()
  await app.confirm(LOST)
  await app.tap('加载失败，点击重试')
  await expect(cards(app)).toHaveCount(20)
  await cards(app).last().scrollIntoViewIfNeeded()
  await expect(cards(app)).toHaveCount(24)
  await expect(app.screen).toContainText('- 加载完毕 -')
  await cards(app).last().scrollIntoViewIfNeeded()

  await app.tab('抄送给我').click()
  await expect(page.getByRole('img', { name: '未读' })).toHaveCount(1)
  function passWaiting(reason: string) {
    const waiting = world.records.find(({ main }) => main.shiyou === reason)
    const turn = waiting && turnsOf(world, waiting).find(isDue)
    if (turn) pass(turn, '')
  }
  passWaiting('报销0号')
  await app.tab('我发起的').click()
  await expect(card(app, '报销0号')).toBeInViewport()
  await expect(card(app, '报销0号')).toContainText('已完成')
  passWaiting('报销2号')
  await app.lockAndUnlock()
  await expect(card(app, '报销2号')).toContainText('已完成')
  await openTodo(app, '报销4号')
  passWaiting('报销4号')
  await app.lockAndUnlock()
  await expect(step(app, '财务审核')).toContainText('已审批')
  await app.tap('返回')
  await app.tab('抄送给我').click()
  await openTodo(app, '钢材采购合同')
  await app.tap('返回')
  await expect(page.getByRole('img', { name: '未读' })).toHaveCount(0)

  await app.tap('筛选')
  await page.getByRole('dialog').getByText('未完成').click()
  await app.tap('取消')
  await expect(card(app, '钢材采购合同')).toBeVisible()

  await app.tab('我发起的').click()
  await expect(card(app, '报销0号')).toBeInViewport()
  await app.tap('筛选')
  await page.getByRole('dialog').getByText('已完成').click()
  await app.tap('确定')
  await expect(cards(app).first()).toContainText('报销23号')
  await expect(card(app, '未完成')).toHaveCount(0)
  await app.tab('由我审批').click()
  await expect(cards(app)).toHaveCount(1)
  await app.tap('移除已完成')
  await expect(cards(app)).toHaveCount(3)

  await app.tab('我发起的').click()
  await app.tap('筛选')
  await page.getByRole('dialog').getByRole('searchbox').fill('塔吊')
  await app.tap('确定')
  await expect(app.screen).toContainText('哎呀,是空的~')
})

test('ticked records come back from the recycle bin; Back only ends the ticking', async ({ app, server }) => {
  const RESTORE = '/api/recycle/restore'
  await app.startAs(master)
  await app.openFromMe('回收站')
  await app.tap('恢复')
  await app.tap('确定')
  await app.screen.getByRole('checkbox').first().click()
  await app.goBack()
  await app.tap('恢复')
  await expect(app.screen.getByRole('checkbox', { checked: false })).toHaveCount(2)

  for (const box of await app.screen.getByRole('checkbox').all()) await box.click()
  server.spoil(RESTORE, { drop: true })
  await app.button('确定').dblclick()
  await expect(app.screen).toContainText('哎呀,是空的~')
  expect(server.requests(RESTORE)).toHaveLength(2)
  expect(server.world.records.filter(({ editLogs }) => editLogs[0]?.type === 'recovery')).toHaveLength(2)
})

test('rights are granted in the list, refused on their page and granted in a batch', async ({
  app,
  server,
}) => {
  const { world } = server
  const contracts = world.applications.find(({ isRestricted }) => isRestricted)
  if (!contracts) throw new Error('No application is restricted')
  for (const userId of ['103', '202', '204'])
    askForApplication(world, {
      id: `r${userId}`,
      userId,
      companyId: '11',
      ca_id: contracts.ca_id,
      reason: '',
      status: 0,
    })
  await app.startAs(master)
  await expect(app.row('待办事项 7')).toBeVisible()
  await app.openFromMe('应用权限申请')

  await card(app, '孙丽华').getByRole('button', { name: '同意' }).dblclick()
  await app.confirm('确定要【同意】吗？')
  await expect(card(app, '孙丽华')).toContainText('已同意')

  await todo(app, '赵铁柱').click()
  await app.tap('拒绝')
  await app.confirm('确定要【拒绝】吗？')
  await app.expectPage('mine/application')
  await expect(card(app, '赵铁柱')).toContainText('已拒绝')

  await app.tap('批量')
  await app.expectPage('mine/applicationBatch')
  await app.tap('同意')
  await expect(app.toast).toHaveText('请至少勾选一项')
  for (const name of ['郑文静', '黄志明']) await app.screen.getByRole('checkbox', { name }).click()
  await expect(app.screen.getByRole('checkbox', { name: '全选' })).toBeChecked()
  server.spoil('/api/companyApplication/audit_app', { drop: true })
  await app.tap('同意')
  await app.button('确认').dblclick()
  await app.expectPage('mine/application')
  await expect(card(app, '已同意')).toHaveCount(4)

  await app.tap('返回')
  await app.tab('首页').click()
  await expect(app.row('待办事项 3')).toBeVisible()
  expect(server.requests('/api/companyApplication/audit_app')).toHaveLength(4)
  expect([storekeeper, foreman].map(({ id }) => hasRight(world, id, contracts))).toEqual([true, false])
})

test('a request that is gone, or no longer one’s own to decide, is no to-do', async ({ app, server }) => {
  const { world } = server
  world.messages = []
  const request = { userId: otherMaster.id, companyId: '11', reason: '', inviter: '', status: 1 } as const
  for (const username of ['陈海峰', '陈海燕']) askToJoin(world, { ...request, id: username, username })
  await openTodos(app, manager)

  world.joinRequests = world.joinRequests.filter(({ id }) => id !== '陈海峰')
  await todo(app, '陈海峰').click()
  await app.confirm('错误')
  await app.expectPage('home/listDetail')
  await expect(todo(app, '陈海峰')).toBeHidden()

  await todo(app, '陈海燕').click()
  await expect(app.button('同意')).toBeVisible()
  Object.assign(findMembership(world, manager.id, '11') ?? {}, { roleIds: [] })
  await app.tap('同意')
  await app.tap('确认')
  await app.confirm('仅企业管理员可以操作')
  await app.expectPage('home/listDetail')
  await expect(todo(app, '陈海燕')).toBeHidden()
})

test('requests are decided from their messages, and another administrator finds them done', async ({
  app,
  otherApp,
  server,
}) => {
  const { world } = server
  askToJoin(world, {
    id: 'j',
    userId: otherMaster.id,
    companyId: '11',
    username: '陈海峰',
    reason: '',
    inviter: '周建国',
    status: 1,
  })
  await openTodos(app, master)
  await openTodos(otherApp, manager)
  server.spoil('/api/company/audit_detail', { drop: true })
  server.spoil('/ms/msg/read', { drop: true })
  await todo(app, '何小川').click()
  await expect.poll(() => server.requests('/ms/msg/read')).toHaveLength(1)
  await app.confirm(LOST)
  await app.expectPage('home/listDetail')

  for (const [name, button, state] of [
    ['何小川', '同意', '已同意'],
    ['陈海峰', '拒绝', '已拒绝'],
  ] as const) {
    await todo(app, name).click()
    await app.tap(button)
    await app.tap('确认')
    await expect(app.button(state)).toBeDisabled()
    await app.tap('返回')
    await app.expectPage('home/listDetail')
    await expect(todo(app, name)).toBeHidden()
  }
  expect([newcomer, otherMaster].map(({ id }) => Boolean(findMembership(world, id, '11')))).toEqual([
    true,
    false,
  ])

  await todo(app, '资金周报').click()
  await app.tap('同意')
  await app.tap('确认')
  await app.expectPage('home/listDetail')
  await expect(todo(app, '资金周报')).toBeHidden()

  await todo(otherApp, '陈海峰').click()
  await expect(otherApp.screen).toContainText(/由周建国邀请加入.*已拒绝/)
  await otherApp.tap('返回')
  await otherApp.expectPage('home/listDetail')
  await expect(todo(otherApp, '陈海峰')).toBeHidden()
  await otherApp.tap('返回')
  await otherApp.openFromMe('报表订阅审批')
  await expect(card(otherApp, '已同意')).toHaveCount(2)
  await otherApp.tap('批量')
  await expect(otherApp.toast).toHaveText('没有要审批的数据')
})

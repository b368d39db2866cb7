import { approvers } from '../service/areas/applications/forms/fields.ts'
import { findMembership } from '../service/areas/companies/world.ts'
import { JOBS, QINGLING } from '../service/people.ts'
import { DEMO_PEOPLE, expect, test } from './fixtures.ts'
import { openTodos, step, tickPeople, todo } from './flowDriver.ts'
import { driveForms, formOf, SAVE, send } from './formDriver.ts'
import { qrPicture } from './pictures.ts'

const { master, foreman, clerk } = DEMO_PEOPLE

test('picked people are remembered, outlast a new route, and get the record', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  const forms = driveForms(app, page)
  await openTodos(otherApp, foreman)
  await app.startAs(master)
  await app.openApplication('采购申请')
  await expect(step(app, '物资财务会签')).toBeHidden()
  await app.tap('添加现场核实人员')
  await tickPeople(app, '吴志强', '赵铁柱')
  await app.tap('移除吴志强')
  await app.tap('返回')

  await app.openApplication('采购申请')
  await expect(step(app, '现场核实')).toContainText('赵铁柱')
  await app.button('移除郑文静').dblclick()
  await forms.pick('项目名称', '云杉路综合管廊')
  await app.field('采购事由').fill('桩基钢筋')
  await forms.pick('材料类别', '钢材')
  await app.tap('打开采购明细')
  await app.tap('增加一行')
  await forms.pick('材料名称', '螺纹钢')
  await app.field('数量').fill('20')
  await app.field('单价').fill('4000')
  await app.goBack()
  await expect(step(app, '物资财务会签')).toBeAttached()
  // Somebody takes over while the form is half-filled.
  findMembership(server.world, clerk.id, QINGLING)?.jobIds.push(JOBS.项目经理)
  await app.lockAndUnlock()
  await expect(step(app, '领导审批')).toContainText('郑文静')
  formOf(server, '采购申请').flow.push(approvers('purchase_safety', '安全审核', { jobs: ['总经理'] }))
  await app.tap('发起')
  await app.confirm('审批流程与表单内容不符')
  await expect(step(app, '安全审核')).toBeAttached()
  await send(app)

  await todo(otherApp, '桩基钢筋').click()
  await expect(step(otherApp, '物资财务会签')).toBeVisible()
  await expect(step(otherApp, '抄送')).toBeHidden()
  expect(server.requests(SAVE)).toHaveLength(2)
})

test('a reply needs a text or a picture, and survives a reload, a cancel and a lost connection', async ({
  app,
  server,
}) => {
  const REPLY = '/application/reply/save'
  await app.startAs(foreman)
  await app.openRecords('质量&安全')
  const card = app.screen.getByRole('article').filter({ hasText: '配电箱未上锁' })
  const reply = () => card.getByRole('button', { name: '回复', exact: true }).click()
  await reply()
  await app.tap('提交回复')
  await expect(app.toast).toHaveText('请填写回复内容或添加图片')

  for (const count of [1, 2]) {
    await app.tap('添加图片')
    await app.choosePicture('选择图片', qrPicture('锁'))
    await expect(card.getByRole('button', { name: `查看第${count}张` })).toBeVisible()
  }
  await app.tap('删除第1张')
  await app.confirm('确认删除图片吗？')
  await app.field('回复内容').fill('已加锁')
  await app.reload()
  await expect(app.field('回复内容')).toHaveValue('已加锁')
  await app.tap('取消')
  await reply()
  server.spoil(REPLY, { drop: true })
  await app.button('提交回复').dblclick()
  await expect(card).toContainText(/已加锁\s*刚刚.*已整改/)
  await expect(card.getByRole('button', { name: /查看第/ })).toHaveCount(1)
  expect(server.requests(REPLY)).toHaveLength(2)
})

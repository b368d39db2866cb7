// Somebody else changes a record while this user is editing it, each another field. Both changes stand.
import { findMembership } from '../service/areas/companies/world.ts'
import { incomeValues } from '../service/areas/invoices/incomes.ts'
import { invoicesOf } from '../service/areas/invoices/invoices.ts'
import { addRecord } from '../service/areas/records/seed.ts'
import { JOBS, ROLES } from '../service/people.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'

const { master, manager, foreman } = DEMO_PEOPLE

/** Begins to change the only one of a group. */
async function editOnlyOne(app: App, application: string, grouping: string, name: string) {
  await app.startAs(manager)
  await app.openApplication(application)
  await app.tab(grouping).click()
  for (let step = 0; step < 2; step++) {
    const page = await app.screen.getAttribute('data-page')
    await app.screen.getByRole('button', { name }).click()
    await expect(app.screen).not.toHaveAttribute('data-page', page ?? '')
  }
  await app.tap('修改')
}

test('an invoice', async ({ app, server }) => {
  const { record } = invoicesOf(server.world, '11').find(({ kind }) => kind === 'cl') ?? {}
  if (!record) throw new Error('There is no invoice')
  record.main.xiaoshoufangmc = '甲方供料'
  await editOnlyOne(app, '材料发票', '按销售方分组', '甲方供料')
  await app.field('备注').fill('已核对')
  Object.assign(record.main, { jine: '113.00', shuiqianjine: '100.00', shuie: '13.00' })
  await app.tap('保存修改')
  const log = app.screen.getByRole('region', { name: '修改日志' })
  await expect(log).toContainText('已核对')
  await expect(log).not.toContainText('发票金额')
  expect(record.main).toMatchObject({ beizhu: '已核对', jine: '113.00', shuie: '13.00' })
})

test('a payment', async ({ app, server }) => {
  const main = incomeValues({ payer: '筹建办', amount: '10.00', day: '2026-05-01', by: manager })
  const record = addRecord(server.world, { app_name: '项目收入', by: manager.id, main })
  record.main.project_name = '甲'
  await editOnlyOne(app, '项目收入', '按付款方分组', '筹建办')
  await app.field('摘要').fill('首期款')
  record.main.laikuanjine = '12.00'
  await app.tap('保存修改')
  await app.tab('修改日志').click()
  await expect(app.screen).toContainText('首期款')
  expect(record.main).toMatchObject({ zhaiyao: '首期款', laikuanjine: '12.00' })
})

test("a worker's wage", async ({ app, server }) => {
  const worker = server.world.workers.find(({ username }) => username === '王有福')
  await app.startAs(master)
  await app.tab('项目').click()
  await app.row('云杉路综合管廊').first().click()
  await app.row('考勤').click()
  await app.tab('工人信息').click()
  await app.row(/^王有福/).click()
  await app.field('手机号').fill('13912345678')
  Object.assign(worker ?? {}, { username: '王又福', daily_wage: '420.00' })
  await app.tap('保存')
  await expect(app.row(/^王又福/)).toContainText('13912345678')
  expect(worker?.daily_wage).toBe('420.00')
})

test("a member's rights, of which neither a reload nor a failed reading changes any", async ({
  app,
  page,
  server,
}) => {
  const member = findMembership(server.world, foreman.id, '11')
  // A search for the member also finds this colleague, whose rights are others.
  for (const user of server.world.users) if (user.id === manager.id) user.username = '赵铁柱子'
  await app.startAs(master)
  await app.openFromMe('组织架构')
  await app.row('工程部').click()
  await app.row('赵铁柱').click()
  await app.tap('编辑')
  await app.row('所属岗位').click()
  await page.getByRole('checkbox', { name: '工长', exact: true }).click()
  await app.button('关闭').last().click()
  await app.reload()
  await expect(app.screen.getByText('施工员、工长')).toBeVisible()
  member?.roleIds.push(ROLES.管理员)
  server.spoil('/api/depart/level', { drop: true })
  await app.tap('确定')
  await app.confirm('网络连接失败')
  expect(server.requests('/custom/depart/edit_user')).toEqual([])
  await app.tap('确定')
  await expect.poll(() => member?.jobIds).toEqual([JOBS.施工员, JOBS.工长])
  expect(member?.roleIds).toEqual([ROLES.管理员, ROLES.员工])
})

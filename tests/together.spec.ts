// Two people change one record or setting at the same time, each another field of it. Both changes stand.
import { incomeValues } from '../service/areas/invoices/incomes.ts'
import { invoicesOf } from '../service/areas/invoices/invoices.ts'
import { addRecord } from '../service/areas/records/seed.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'

const { manager } = DEMO_PEOPLE

async function openApplication(app: App, name: string) {
  await app.tab('工作台').click()
  await app.screen.getByRole('region', { name: '全部应用' }).getByRole('button', { name }).click()
}

test('an invoice', async ({ app, server }) => {
  const [invoice] = invoicesOf(server.world, '11').filter(({ kind }) => kind === 'cl')
  if (!invoice) throw new Error('There is no invoice')
  const { record } = invoice
  Object.assign(record.main, { xiaoshoufangmc: '甲方供料' })
  await app.startAs(manager)
  await openApplication(app, '材料发票')
  await app.tab('按销售方分组').click()
  await app.row('甲方供料').click()
  await app.expectPage('custom/materialinvoiceList')
  await app.row('甲方供料').click()
  await app.tap('修改')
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
  const record = addRecord(server.world, {
    app_name: '项目收入',
    by: manager.id,
    main: { ...main, project_name: '甲' },
  })
  await app.startAs(manager)
  await openApplication(app, '项目收入')
  await app.tab('按付款方分组').click()
  await app.row('筹建办').click()
  await app.expectPage('custom/projectincomeList')
  await app.row('筹建办').click()
  await app.tap('修改')
  await app.field('摘要').fill('首期款')
  record.main.laikuanjine = '12.00'
  await app.tap('保存修改')
  await app.tab('修改日志').click()
  await expect(app.screen).toContainText('首期款')
  expect(record.main).toMatchObject({ zhaiyao: '首期款', laikuanjine: '12.00' })
})

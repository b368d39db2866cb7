import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { step, tickPeople } from './flowDriver.ts'
import { driveForms } from './formDriver.ts'

const { foreman } = DEMO_PEOPLE
const APPLY = '/application/assure/apply'
const LOST = '网络连接失败'

const card = (app: App, words: string) => app.screen.getByRole('article').filter({ hasText: words })

test('a bid bond, and a performance bond that it covers, are registered for a project without a contract amount', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  const forms = driveForms(app, page)
  const { world } = server
  await app.startAs(foreman)
  await app.openApplication('保证金申请')
  await expect(app.heading('保证金申请')).toBeVisible()
  await forms.pick('项目名称', '南苑街道养老服务中心')
  await forms.pick('保证金类型', '投标保证金')
  await forms.pick('付款方式', '转账')
  await app.field('保证金额').fill('600000')
  await expect(step(app, '总经理审批')).toBeVisible()
  await app.tap('添加经办复核人员')
  await tickPeople(app, '林晓雯')

  // The amount that is typed last decides the route.
  await app.field('保证金额').fill('80000')
  for (const fault of [{ refuse: { code: 0, msg: '系统繁忙' } }, { drop: true }] as const) {
    server.spoil(APPLY, fault)
    await app.button('发起').dblclick()
    await app.confirm('drop' in fault ? LOST : '系统繁忙')
    await expect(app.field('保证金额')).toHaveValue('80000.00')
  }
  await app.button('发起').dblclick()
  await expect(card(app, '投标保证金')).toContainText('￥80,000.00')
  expect(server.requests(APPLY)).toHaveLength(3)
  expect(world.records[0]?.flow.map(({ node_id }) => node_id)).toEqual(['start', 'bond_check'])

  await app.tab('发起').click()
  await forms.pick('项目名称', '南苑街道养老服务中心')
  await forms.pick('保证金类型', '履约保证金')
  await forms.pick('付款方式', '转账')
  await app.field('保证金比例').fill('10')
  await app.field('保证金额').fill('80000')
  await app.field('投标保证金转入金额').fill('80000')
  await app.tap('发起')
  await expect(card(app, '履约保证金')).toContainText('￥80,000.00')
  expect(world.records[0]?.main).toMatchObject({ bzjje: '80000.00', bzjbjje: '0.00', hetongbianhao: '' })
  await card(app, '履约保证金').getByRole('button').first().click()
  await app.expectPage('workbench/details')
  await expect(app.screen).toContainText('￥80,000.00')
})

test('a guarantee takes its values from a request; its fees are adjusted by hand, and the total follows', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  const forms = driveForms(app, page)
  const total = app.field('支付金额')
  await app.startAs(foreman)
  await app.openApplication('保函办理')
  await expect(app.heading('保函办理')).toBeVisible()
  await forms.pick('保函申请单', '云杉路综合管廊')
  await expect(total).toHaveValue('42460')
  // The request does not count for another project.
  await forms.pick('项目名称', '望湖花园二期')
  await expect(total).toHaveValue('0')
  await forms.pick('项目名称', '云杉路综合管廊')
  await forms.pick('保函申请单', '云杉路综合管廊')
  await expect(app.screen).toContainText('扣取手续费：3860.00元')
  await expect(total).toHaveValue('42460')
  // The request has brought its project, whose people pass the guarantee.
  const flowAsked = () => server.requests('/api/runFlow/flow').at(-1)?.fields
  await expect.poll(flowAsked).toMatchObject({ project_sn: 'XM1101' })
  await app.field('保函银行名称').fill('中国银行余杭支行')
  await app.field('保函编号').fill('LG-1')
  for (const title of ['开立日期', '截止日期', '提醒日期']) {
    await forms.picker(title).click()
    await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  }

  await app.tap('手动调整')
  await app.field('期数').fill('3')
  await app.field('扣取保证金').click()
  await expect(total).toHaveValue('44390')
  await app.field('扣取保证金').fill('')
  await app.tap('发起')
  await expect(app.toast).toHaveText('扣取保证金不能为空!')
  await app.field('扣取保证金').fill('50000')
  await app.tap('添加资金复核人员')
  await tickPeople(app, '林晓雯')
  server.spoil('/application/guaranteeHandle/apply', { drop: true })
  await app.button('发起').dblclick()
  await app.confirm(LOST)
  await expect(total).toHaveValue('55790')
  await app.button('发起').dblclick()
  await expect(card(app, 'LG-1')).toContainText('￥55,790.00')
  expect(server.requests('/application/guaranteeHandle/apply')).toHaveLength(2)
  expect(server.world.records[0]?.flow).toHaveLength(3)
})

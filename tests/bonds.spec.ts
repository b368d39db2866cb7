import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { step, tickPeople } from './flowDriver.ts'
import { driveForms } from './formDriver.ts'

const { foreman } = DEMO_PEOPLE
const APPLY = '/application/assure/apply'
const LOST = '网络连接失败'

const card = (app: App, words: string) => app.screen.getByRole('article').filter({ hasText: words })

async function openBonds(app: App) {
  await app.startAs(foreman)
  await app.tab('工作台').click()
  await app.screen
    .getByRole('region', { name: '全部应用' })
    .getByRole('button', { name: '保证金申请' })
    .click()
  await app.expectPage('custom/bond/bondIndex')
}

test('a bid bond, and a performance bond that it covers, are registered for a project without a contract amount', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  const forms = driveForms(app, page)
  const { world } = server
  for (const project of world.projects) if (project.title === '云杉路综合管廊') project.amount = ''
  await openBonds(app)
  await forms.pick('项目名称', '云杉路综合管廊')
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
    await app.dismiss('drop' in fault ? LOST : '系统繁忙')
    await expect(app.field('保证金额')).toHaveValue('80000.00')
  }
  await app.button('发起').dblclick()
  await expect(card(app, '投标保证金')).toContainText('80000.00')
  expect(server.requests(APPLY)).toHaveLength(3)
  expect(world.records[0]?.flow.map(({ node_id }) => node_id)).toEqual(['start', 'bond_check'])

  await app.tab('发起').click()
  await forms.pick('项目名称', '云杉路综合管廊')
  await forms.pick('保证金类型', '履约保证金')
  await forms.pick('付款方式', '转账')
  await app.field('保证金比例').fill('10')
  await app.field('保证金额').fill('80000')
  await app.field('投标保证金转入金额').fill('80000')
  await app.tap('发起')
  await expect(card(app, '履约保证金')).toContainText('80000.00')
  expect(world.records[0]?.main).toMatchObject({ bzjje: '80000.00', bzjbjje: '0.00', hetongbianhao: '' })
})

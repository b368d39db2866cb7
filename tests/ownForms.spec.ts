// The applications whose forms come with the app: each of their records goes the whole way.
import { bondOf, guaranteeOf } from '../service/areas/bonds/seed.ts'
import { budgetChangeOf, planOf } from '../service/areas/budgets/seed.ts'
import { addRecord, type Story } from '../service/areas/records/seed.ts'
import type { World } from '../service/world.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { decide, openTodo, openTodos, seedOnly, step } from './flowDriver.ts'
import { saveEdit } from './formDriver.ts'

const { manager, foreman } = DEMO_PEOPLE

interface Life {
  application: string
  /** Where its records are asked for. */
  list: string
  /** Submitted by the foreman; the manager is to decide. */
  story: (world: World) => Story
  title: string
  /** What a reader sees of it, beside its title. */
  content: string
  /** A text that its list is searched by. */
  searched: string
  edit: (app: App) => Promise<unknown>
  logged: string | RegExp
}

const LIVES: Life[] = [
  {
    application: '预算变更',
    list: '/application/budget_change/list',
    story: (world) => budgetChangeOf(world, 1, { laowu: { 钢筋: 12_500 } }, { by: foreman.id }),
    title: '望湖花园二期',
    content: '￥12,500.00',
    searched: '项目名称',
    edit: (app) => app.field('备注').fill('钢筋涨价'),
    logged: /备注.*钢筋涨价/,
  },
  {
    application: '保证金申请',
    list: '/application/assure/list',
    story: (world) => bondOf(world, 0, { bzjlx: '投标保证金', bzjje: '300000.00' }),
    title: '云杉路综合管廊',
    content: '杭州余杭城建集团',
    searched: '建设/招标单位',
    edit: (app) => app.field('保证金额').fill('320000'),
    logged: /保证金额.*320000.00/,
  },
  {
    application: '保函办理',
    list: '/application/guaranteeHandle/list',
    story: (world) => guaranteeOf(world, 0),
    title: '云杉路综合管廊',
    content: '扣取保证金：38600.00元',
    searched: '保函编号',
    edit: (app) => app.field('支付金额').fill('50000'),
    logged: /支付金额.*50000.00/,
  },
  {
    application: '经营计划',
    list: '/application/operate_plan/lists',
    story: () => planOf('2026', 100, { by: foreman.id }),
    title: '经营计划',
    content: '￥1,200',
    searched: '登记人',
    async edit(app) {
      await app.field('1月份计划金额').fill('0.5')
      await app.field('2月份计划金额').fill('199.5')
    },
    logged: /月\/季度计划.*1月份计划金额：0.50；2月份计划金额：199.50/,
  },
]

for (const { application, story, title, content, searched, edit, logged } of LIVES) {
  test(`${application}: a record is modified, voided, deleted and restored, and opens from everywhere`, async ({
    app,
    otherApp,
    page,
    server,
  }) => {
    test.slow()
    const record = seedOnly(server, story(server.world))
    const card = app.screen.getByRole('article').filter({ hasText: title })
    const open = () => card.getByRole('button', { name: title }).click()
    await openTodos(otherApp, manager)
    await openTodo(otherApp, title)
    await expect(otherApp.screen).toContainText(content)

    await app.startAs(foreman)
    await app.openFromMe('我的流程')
    await openTodo(app, title)
    await expect(app.screen).toContainText(content)
    await app.tap('返回')
    await app.tap('返回')

    await app.openRecords(application)
    await app.tap('搜索')
    const drawer = page.getByRole('dialog', { name: '列表搜索' })
    await drawer.getByRole('textbox', { name: searched }).fill('另一个')
    await drawer.getByRole('button', { name: '确定' }).click()
    await expect(card).toHaveCount(0)
    await app.tap('移除另一个')
    await open()
    await expect(step(app, '发起人')).toBeAttached()
    await decide(otherApp, '暂缓', '等报价')
    await otherApp.expectPage('home/listDetail')
    await app.lockAndUnlock()
    await expect(app.screen).toContainText('等报价')
    await app.tap('修改')
    await edit(app)
    await saveEdit(app)
    await app.tab('全部申请').waitFor()
    expect(record.flow[1]).toMatchObject({ steps: [{ userId: manager.id, status: 0 }] })

    await open()
    await app.tab('修改日志').click()
    await expect(app.screen.getByRole('region', { name: '修改日志' })).toContainText(logged)
    await app.tap('作废')
    await app.tap('确定')
    await expect(card).toContainText('作废')

    await app.tap('操作')
    await app.tap('全选')
    await app.tap('删除')
    await app.confirm('确认删除吗？')
    await expect(card).toHaveCount(0)
    await app.tap('取消')
    await app.tap('返回')
    await app.openFromMe('回收站')
    await open()
    await expect(app.screen).toContainText(content)
    await app.tap('恢复')
    await app.confirm('确定要恢复该流程吗？')
    await app.expectPage('mine/process')
    expect(server.world.records).toEqual([record])
  })
}

test('each list goes on from the page that failed', async ({ app, server }) => {
  test.slow()
  const { world } = server
  const cards = app.screen.getByRole('article')
  world.records = []
  for (const { story } of LIVES) for (let count = 0; count < 12; count++) addRecord(world, story(world))
  await app.startAs(foreman)
  for (const { application, list } of LIVES) {
    await app.openRecords(application)
    await expect(cards).toHaveCount(10)
    server.spoil(list, { drop: true })
    await cards.last().scrollIntoViewIfNeeded()
    await app.confirm('网络连接失败')
    await app.tap('加载失败，点击重试')
    await expect(cards).toHaveCount(12)
    await app.tap('返回')
  }
})

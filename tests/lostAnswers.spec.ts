// The connection breaks after the server has taken a write. The app looks whether it has arrived, or sends it again where that
// does no harm, and it ends like any other.
import type { Page } from '@playwright/test'
import { budgetChangeOf } from '../service/areas/budgets/seed.ts'
import { findMembership } from '../service/areas/companies/world.ts'
import { findConstruction } from '../service/areas/construction/world.ts'
import { invoicesOf } from '../service/areas/invoices/invoices.ts'
import { outsiderLinks } from '../service/areas/outsiders/seed.ts'
import { addRecord, purchase } from '../service/areas/records/seed.ts'
import { ROLES } from '../service/people.ts'
import type { TestServer } from '../service/testServer.ts'
import { DAY } from '../src/lib/time.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { seedOnly, step, tickPeople } from './flowDriver.ts'
import { driveForms, SAVE, saveEdit } from './formDriver.ts'
import { drawPicture, qrPicture } from './pictures.ts'

const { master, manager, foreman } = DEMO_PEOPLE
const ARRIVED = { drop: true, afterEffect: true } as const

test('a saved record: its new row is there once, and in its log', async ({ app, page, server }) => {
  const forms = driveForms(app, page)
  const record = seedOnly(server, { ...purchase('楼梯模板', '覆膜模板', 80, manager.id), by: foreman.id })
  await app.startAs(foreman)
  await app.openRecords('采购申请')
  await app.button('楼梯模板').click()
  await expect(step(app, '发起人')).toBeAttached()
  await app.tap('修改')
  await app.tap('打开采购明细')
  await app.tap('增加一行')
  await forms.pick('材料名称', '中砂')
  await app.field('数量').last().fill('500')
  await app.field('单价').last().fill('95')
  await app.tap('返回')
  server.spoil(SAVE, ARRIVED)
  // The network is still down when it is looked for first. Before the save, the record is read once.
  for (const fault of [{}, { drop: true }] as const) server.spoil('/api/companyApplication/edit', fault)
  await saveEdit(app)
  await app.expectPage('workbench/indexForm')
  await expect(app.dialog).toBeHidden()
  expect(record.tables.mingxi?.map(({ shuliang }) => Number(shuliang))).toEqual([80, 500])
  expect(JSON.stringify(record.editLogs)).toContain('中砂')
})

test('a new record is there once, and the next form is blank', async ({ app, page, server }) => {
  const forms = driveForms(app, page)
  server.world.records = []
  await app.startAs(foreman)
  await app.openApplication('采购申请')
  await forms.pick('项目名称', '望湖花园二期')
  await forms.fillPurchase()
  await app.choosePicture('添加附件', qrPicture('现场'))
  await app.tap('添加现场核实人员')
  await tickPeople(app, '周建国')
  server.spoil(SAVE, ARRIVED)
  await app.tap('发起')
  await expect(app.tab('全部申请')).toHaveAttribute('aria-selected', 'true')
  expect(server.world.records).toHaveLength(1)
  await app.tab('发起').click()
  await expect(app.field('采购事由')).toHaveValue('')
})

test('what was saved gets into the list below, though the server was busy when the list was fetched again', async ({
  app,
  server,
}) => {
  server.world.feedbacks = []
  await app.startAs(foreman)
  await app.openFromMe('客服与帮助')
  await app.tap('意见反馈')
  await app.tap('写两句')
  await app.field('反馈内容').fill('希望能直接标注')
  await app.field('常用手机').fill(foreman.phone)
  // Before the save, the list is read once. After it, the app asks again by itself, and tells of the first failure alone.
  const busy = { refuse: { code: 0, msg: '系统繁忙' } }
  for (const fault of [{}, busy, { drop: true }] as const) server.spoil('/api/feed/index', fault)
  await app.tap('提交')
  await app.confirm('系统繁忙')
  await expect(app.screen.getByRole('article')).toContainText('希望能直接标注')
  await expect(app.dialog).toBeHidden()
})

test('what was changed shows on the page below, though the connection was lost when that page was loaded again', async ({
  app,
  server,
}) => {
  await app.startAs(manager)
  await app.openApplication('考勤打卡')
  await app.tab('设置').click()
  await app.row('白班 08:30').click()
  await app.field('班次名称').fill('夏季白班')
  for (let tries = 0; tries < 2; tries++) server.spoil('/application/attend/setting', { drop: true })
  await app.tap('保存')
  await app.confirm('网络连接失败')
  await expect(app.row('夏季白班')).toBeVisible()
  await expect(app.dialog).toBeHidden()
})

const partsOf = ({ world }: TestServer) => findConstruction(world, 'XM1102')?.parts ?? []

/** Of a project, or one of them. */
async function openParts(app: App, room?: string) {
  await app.tab('项目').click()
  const project = app.screen.getByRole('article').filter({ hasText: '望湖花园二期' })
  await project.getByRole('button', { name: '编号' }).click()
  await app.row('总完成比例').click()
  if (room) await app.row(`% ${room}`).click()
}

interface Write {
  /** Who sends it, if not the master. */
  by?: (typeof DEMO_PEOPLE)[keyof typeof DEMO_PEOPLE]
  path: string
  seed?: (server: TestServer) => void
  /** Up to the tap that sends it. */
  prepare: (app: App, page: Page, server: TestServer) => Promise<void>
  send: (app: App) => Promise<void>
  /** How often it is there: one more, or one fewer, after one tap. */
  count: (server: TestServer) => number
  /** Changes something after a try. */
  correct?: (app: App) => Promise<void>
}

async function openShop(app: App) {
  await app.tap('系统消息')
  await app.tap('立即续费')
}

const countRecords = ({ world }: TestServer) => world.records.length

async function fill(app: App, values: Record<string, string>) {
  for (const [title, text] of Object.entries(values)) await app.field(title).fill(text)
}

/** Takes the days that the pickers propose. */
async function pickDays(app: App, page: Page, ...titles: string[]) {
  for (const title of titles) {
    await driveForms(app, page).picker(title).click()
    await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  }
}

const photosFor = (pool: string): Write => ({
  path: '/application/ticket/pool',
  async prepare(app, page) {
    const photo = await drawPicture(page, 'invoice.jpg', { width: 300, height: 200 })
    await app.openApplication(pool)
    await app.tap('图片识别')
    await app.choosePicture('从相册中选', photo.buffer, photo.mimeType)
  },
  send: (app) => app.tap('确定'),
  count: countRecords,
})

const writes: Record<string, Write> = {
  'a role': {
    path: '/custom/depart/edit_user',
    async prepare(app, page) {
      await app.openFromMe('组织架构')
      await app.row('工程部').click()
      await app.row('赵铁柱').click()
      await app.tap('编辑')
      await app.row('所属角色').click()
      await page.getByRole('checkbox', { name: '管理员', exact: true }).click()
      await app.button('关闭').last().click()
    },
    send: (app) => app.tap('确定'),
    count: ({ world }) =>
      findMembership(world, foreman.id, '11')?.roleIds.filter((id) => id === ROLES.管理员).length ?? 0,
  },
  'whoever sees all projects': {
    path: '/api/project_authority/save',
    async prepare(app) {
      await app.tab('项目').click()
      await app.tap('项目权限配置')
      await app.button('选择角色可见').first().click()
      await app.checkbox('管理员').click()
      await app.tap('确定')
    },
    async send(app) {
      await app.tap('保存')
      await app.confirm('确定保存配置吗？')
    },
    count: ({ world }) =>
      world.projectAuthorities
        .filter(({ companyId }) => companyId === '11')
        .flatMap(({ project }) => project)
        .filter(({ visible_role }) => visible_role.some((role) => ROLES.管理员 in role)).length,
  },
  'a place to clock in': {
    path: '/application/attend/store_group',
    async prepare(app, page) {
      await app.openApplication('考勤打卡')
      await app.tab('设置').click()
      await app.row('项目部考勤组').click()
      await app.row('新增打卡地点').click()
      await expect(page.getByRole('radio').first()).toBeVisible()
      await app.tap('确定')
      await app.dialog.getByRole('textbox').fill('临时便道')
      await app.dialog.getByRole('button', { name: '确定' }).click()
      await expect(app.row(/^临时便道/)).toBeVisible()
    },
    send: (app) => app.tap('保存'),
    count: ({ world }) => JSON.stringify(world.attendPlans.at(-1)?.groups).split('临时便道').length,
  },
  'somebody new on a site’s staff': {
    path: '/api/project_user/store',
    async prepare(app, page) {
      await app.tab('项目').click()
      await app.row('云杉路综合管廊').first().click()
      await app.row('项目部').click()
      await app.tap('新增')
      await app.tap('手动创建')
      await app.field('姓名').fill('钱多多')
      await app.field('联系电话').fill('13912345678')
      await app.row('项目角色').click()
      await page.getByRole('button', { name: '安全员' }).click()
      await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
    },
    send: (app) => app.tap('保存'),
    count: ({ world }) => world.projectStaff.length,
  },
  'an order from the cart': {
    path: '/api/order/create',
    async prepare(app) {
      await openShop(app)
      await app.tap('点击续费')
      await app.tap('加入购物车')
      await app.tap('购物车，1件')
    },
    send: (app) => app.tap('结算'),
    count: ({ world }) => world.orders.length,
  },
  'an upgrade': {
    path: '/api/order/upgradePackage',
    async prepare(app) {
      await openShop(app)
      await app.tap('套餐升级')
    },
    send: (app) => app.tap('立即购买'),
    count: ({ world }) => world.orders.length,
    correct: (app) => app.screen.getByRole('radio', { name: '51-200人' }).click(),
  },
  'an invoice from the service': {
    path: '/api/invoice/open',
    async prepare(app) {
      await openShop(app)
      await app.tap('订单记录')
      await app.button('申请开票').first().click()
      await app.row('发票抬头').click()
      await app.row('91330110MA00000011').click()
      await app.field('电子邮箱').fill('zhou@example.com')
      await app.field('手机号码').fill(master.phone)
    },
    send: (app) => app.tap('申请发票'),
    count: ({ world }) => world.serviceInvoices.length,
  },
  'a shipment': {
    path: '/application/supply/save',
    async prepare(app, page, { world }) {
      await app.open(outsiderLinks(world)['Shipment of material']?.slice(1))
      await app.tap('开始发货')
      await app.tap('新增发货明细')
      await app.expectPage('custom/listList2')
      await driveForms(app, page).pick('选择材料', 'C30', '确定')
      await app.tap('保存')
    },
    send: (app) => app.tap('确认发货'),
    count: ({ world }) => world.shipments.length,
  },
  'a punch': {
    by: foreman,
    path: '/application/attend/clock',
    // Without a group, none is late.
    seed: ({ world }) => void (world.attendPlans = []),
    prepare: (app) => app.openApplication('考勤打卡'),
    send: (app) => app.row(/^[上下]班打卡 ?\d\d:\d\d:\d\d/).click(),
    count: ({ world }) => world.punches.length,
  },
  'a punch outside of every place': {
    by: foreman,
    path: '/application/attend/clock',
    seed({ world }) {
      const outside = { location: [], enable_outside_camera: 0, enable_outside_remark: 0 } as const
      for (const group of world.attendPlans.flatMap(({ groups }) => groups)) Object.assign(group, outside)
    },
    async prepare(app) {
      await app.openApplication('考勤打卡')
      await app.row(/^外勤打卡/).click()
    },
    send: (app) => app.row(/\d 外勤打卡$/).click(),
    count: ({ world }) => world.punches.length,
  },
  'a card for a missed punch': {
    by: foreman,
    path: '/application/repair/apply',
    seed: ({ world }) => void (world.records = []),
    async prepare(app, page) {
      const yesterday = new Date(Date.now() - DAY)
      await app.openApplication('考勤打卡')
      await app.tab('统计').click()
      if (yesterday.getMonth() !== new Date().getMonth()) await app.tap('上个月')
      await page.getByRole('gridcell', { name: String(yesterday.getDate()), exact: true }).click()
      await app.tap('处理异常')
      await expect(app.button('发起')).toBeEnabled()
    },
    send: (app) => app.tap('发起'),
    count: countRecords,
  },
  'a worker': {
    path: '/api/labor_user/store',
    async prepare(app, page) {
      await app.tab('项目').click()
      await app.row('云杉路综合管廊').first().click()
      await app.row('考勤').click()
      await app.tab('工人信息').click()
      await app.tap('新增')
      for (const [name, text] of [
        ['姓名', '钱进'],
        ['手机号', '13912345678'],
        ['身份证号', '330110199001011234'],
        ['日薪', '380'],
      ] as const)
        await app.field(name).fill(text)
      for (const [name, choice] of [
        ['性别', '男'],
        ['工种', '木工'],
      ] as const) {
        await app.row(name).click()
        await page.getByRole('radio', { name: choice, exact: true }).click()
      }
      await app.row('所属班组').click()
      await app.row('刘大成木工班').click()
    },
    send: (app) => app.tap('保存'),
    count: ({ world }) => world.workers.length,
    correct: (app) => app.field('姓名').fill('钱多'),
  },
  'a new part of a project': {
    path: '/api/project_progress/store_area',
    async prepare(app, page) {
      await openParts(app)
      await app.tap('增加部位')
      await app.field('房间名称').fill('105室')
      for (const [title, name] of Object.entries({ 楼栋: '1栋', 单元: '一单元', 楼层: '1楼' })) {
        await app.tap(`${title}：请选择`)
        await page.getByRole('radio', { name, exact: true }).click()
        await expect(page.getByRole('dialog')).toBeHidden()
      }
    },
    send: (app) => app.tap('保存'),
    count: (server) => partsOf(server).length,
  },
  'a new work in many rooms': {
    path: '/api/project_progress/add_child',
    async prepare(app, page) {
      await openParts(app, '101室')
      await app.tap('增加分项')
      await app.field('分项名称:').fill('保温层')
      for (const name of ['计划开始时间:', '计划结束时间:']) {
        await app.row(name).click()
        await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
        await expect(page.getByRole('dialog')).toBeHidden()
      }
      await app.field('工程量:').fill('3')
      await app.screen.getByRole('switch').click()
      await app.tap('B户型')
    },
    send: (app) => app.tap('保 存'),
    count: (server) => partsOf(server).find(({ area_four }) => area_four === '602室')?.works.length ?? 0,
  },
  'a report that is taken back': {
    path: '/api/progress/fallbackStore',
    async prepare(app) {
      await openParts(app, '101室')
      await app.tap('砌体工程的历史数据')
      await app.tap('删除该条记录')
    },
    send: (app) => app.confirm('仅删除本部位的记录'),
    count: (server) => partsOf(server)[0]?.works[0]?.reports.length ?? 0,
  },
  'an invoice': {
    by: manager,
    path: '/application/ticket/store_other',
    async prepare(app, page) {
      await app.openApplication('其他发票')
      await app.tap('手工登记')
      await app.expectPage('custom/otherinvoiceFill')
      await driveForms(app, page).pick('项目名称', '云杉路综合管廊')
      await pickDays(app, page, '开票日期')
      await fill(app, { 发票号码: '0001', 发票金额: '100', 发票代码: '033' })
      await fill(app, { 购买方名称: '甲', 购买方纳税人识别码: '1', 销售方名称: '乙', 销售纳税人识别码: '2' })
    },
    send: (app) => app.tap('保存'),
    count: countRecords,
  },
  'a payment': {
    path: '/application/lk/store',
    async prepare(app, page) {
      const forms = driveForms(app, page)
      await app.openApplication('项目收入')
      await app.tap('手工登记')
      await app.expectPage('custom/projectincomeFill')
      await forms.pick('项目名称', '青岭中学体育馆')
      await forms.pick('工程款类型', '质保金')
      await fill(app, { 收款方: '甲', 收款开户行: '甲', 收款账号: '1', 付款方: '乙', 付款开户行: '乙' })
      await fill(app, { 付款账号: '2', 来款金额: '100', 回执单号: '3', 业务类型: '转账', 摘要: '工程款' })
    },
    send: (app) => app.tap('登记'),
    count: countRecords,
  },
  'photos for the projects’ pool': photosFor('项目发票池'),
  'photos for one’s own pool': photosFor('个人发票池'),
  'a photographed invoice on a contract': {
    path: '/application/ticket/pool_classify',
    async prepare(app, page) {
      await app.openApplication('项目发票池')
      await app.tap('归集')
      await app.screen.getByRole('checkbox').first().click()
      await app.tap('归集到...')
      const steps = page.getByRole('dialog', { name: '发票归集' })
      for (const name of ['云杉路综合管廊', '劳务发票'])
        await steps.getByRole('button', { name }).first().click()
    },
    send: (app) => app.row('马永福钢筋班').click(),
    count: ({ world }) => invoicesOf(world).length,
  },
  'a budget change': {
    by: foreman,
    path: '/application/budget_change/save',
    seed: ({ world }) =>
      void addRecord(world, budgetChangeOf(world, 1, { laowu: { 钢筋: 300 } }, { passes: Infinity })),
    async prepare(app, page) {
      await app.openApplication('预算变更')
      await driveForms(app, page).pick('项目名称', '望湖花园二期')
      await expect(app.field('预算金额')).toHaveValue('300.00')
      await app.tap('添加成本核对人员')
      await tickPeople(app, '周建国')
    },
    send: (app) => app.tap('发起'),
    count: countRecords,
    correct: (app) => app.screen.getByRole('switch', { name: '加急' }).click(),
  },
  'a business plan': {
    by: foreman,
    path: '/application/operate_plan/save',
    async prepare(app, page) {
      await app.openApplication('经营计划')
      for (let month = 1; month <= 12; month++) await app.field(`${month}月份计划金额`).fill('1')
      await pickDays(app, page, '计划年度', '登记日期')
    },
    send: (app) => app.tap('发起'),
    count: countRecords,
  },
  'a bond': {
    by: foreman,
    path: '/application/assure/apply',
    async prepare(app, page) {
      const forms = driveForms(app, page)
      await app.openApplication('保证金申请')
      await forms.pick('项目名称', '南苑街道养老服务中心')
      await forms.pick('保证金类型', '投标保证金')
      await forms.pick('付款方式', '转账')
      await app.field('保证金额').fill('80000')
      await app.tap('添加经办复核人员')
      await tickPeople(app, '林晓雯')
    },
    send: (app) => app.tap('发起'),
    count: countRecords,
  },
  'a guarantee': {
    by: foreman,
    path: '/application/guaranteeHandle/apply',
    async prepare(app, page) {
      await app.openApplication('保函办理')
      await driveForms(app, page).pick('保函申请单', '云杉路综合管廊')
      await fill(app, { 保函银行名称: '中国银行余杭支行', 保函编号: 'LG-1' })
      await pickDays(app, page, '开立日期', '截止日期', '提醒日期')
      await app.tap('添加资金复核人员')
      await tickPeople(app, '林晓雯')
    },
    send: (app) => app.tap('发起'),
    count: countRecords,
  },
  'a feedback': {
    path: '/api/feed/add',
    async prepare(app) {
      await app.openFromMe('客服与帮助')
      await app.tap('意见反馈')
      await app.tap('写两句')
      await fill(app, { 反馈内容: '希望能直接标注', 常用手机: master.phone })
    },
    send: (app) => app.tap('提交'),
    count: ({ world }) => world.feedbacks.length,
    correct: (app) => app.field('反馈内容').fill('希望能直接画线'),
  },
  'a notice': {
    path: '/application/notice/save',
    async prepare(app, page) {
      await app.openApplication('通知公告')
      await app.tap('新增')
      await app.field('公告标题').fill('停水通知')
      await app.row('公告分类').click()
      await page.getByRole('radio', { name: '通知' }).click()
      await page.getByRole('textbox', { name: '公告内容' }).fill('明天停水')
      await app.row('接收人').click()
      await app.checkbox('工程部').click()
      await app.tap('确定')
    },
    send: (app) => app.tap('保存'),
    count: ({ world }) => world.notices.length,
    correct: (app) => app.field('公告标题').fill('停电通知'),
  },
}

for (const [name, { by = master, path, seed, prepare, send, count, correct }] of Object.entries(writes)) {
  test(`${name}: one tap, one effect`, async ({ app, page, server }) => {
    seed?.(server)
    await app.startAs(by)
    await prepare(app, page, server)
    const before = count(server)
    server.spoil(path, ARRIVED)
    await send(app)
    await expect.poll(() => server.requests(path).length).toBeGreaterThan(0)
    await expect(page.locator('.mask')).toHaveCount(0)
    expect([Math.abs(count(server) - before), await app.dialog.isVisible()]).toEqual([1, false])
  })

  if (!correct) continue
  test(`${name}: corrected after it has arrived unseen, it goes out again only if the user says so`, async ({
    app,
    page,
    server,
  }) => {
    seed?.(server)
    await page.clock.install()
    await app.startAs(by)
    await prepare(app, page, server)
    const before = count(server)
    let breakOff: (value?: unknown) => void = () => undefined
    server.spoil(path, { ...ARRIVED, delay: new Promise((resolve) => (breakOff = resolve)) })
    await send(app)
    await expect.poll(() => server.requests(path).length).toBe(1)
    await page.route('**/service/**', (route) => route.abort())
    breakOff()
    await app.waitForDialog()
    await page.unroute('**/service/**')
    await app.confirm('可能已提交成功')
    await correct(app)
    await send(app)
    await expect(app.dialog).toContainText('上次提交的内容可能已保存')
    await app.tap('不用了')
    await expect(app.dialog).toBeHidden()
    await expect(page.locator('.mask')).toHaveCount(0)
    expect([count(server) - before, server.requests(path).length]).toEqual([1, 1])
  })
}

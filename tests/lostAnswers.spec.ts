// The line breaks after the server has taken a write. The app looks whether it has arrived, and it ends like any other.
import type { Page } from '@playwright/test'
import { findMembership } from '../service/areas/companies/world.ts'
import { outsiderLinks } from '../service/areas/outsiders/seed.ts'
import { findConstruction } from '../service/areas/construction/world.ts'
import { purchase } from '../service/areas/records/seed.ts'
import { ROLES } from '../service/people.ts'
import type { TestServer } from '../service/testServer.ts'
import { DAY } from '../src/lib/time.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { seedOnly, step, tickPeople } from './flowDriver.ts'
import { driveForms, SAVE, saveEdit } from './formDriver.ts'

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
  await app.tap('添加现场核实人员')
  await tickPeople(app, '周建国')
  server.spoil(SAVE, ARRIVED)
  await app.tap('发起')
  await expect(app.tab('全部申请')).toHaveAttribute('aria-selected', 'true')
  expect(server.world.records).toHaveLength(1)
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
}

async function openShop(app: App) {
  await app.tap('系统消息')
  await app.tap('立即续费')
}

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
      await app.dismiss('确定保存配置吗？')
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
  'an outsider’s reply': {
    path: '/application/reply/save',
    async prepare(app, _, { world }) {
      await app.open(outsiderLinks(world)['Answer to a complaint']?.slice(1))
      await app.field('整改回复内容').fill('已修补')
    },
    send: (app) => app.tap('提交回复'),
    count: ({ world }) => world.records.filter(({ reply }) => reply).length,
  },
  'a delivery': {
    path: '/application/supply/save',
    async prepare(app, page, { world }) {
      await app.open(outsiderLinks(world)['Delivery of material']?.slice(1))
      await app.tap('开始发货')
      await app.tap('新增发货明细')
      await app.expectPage('custom/listList2')
      await driveForms(app, page).pick('选择材料', 'C30', '确定')
      await app.tap('保存')
    },
    send: (app) => app.tap('确认发货'),
    count: ({ world }) => world.shipments.length,
  },
  'a record that is deleted': {
    path: '/api/companyApplication/delete',
    async prepare(app) {
      await app.openRecords('采购申请')
      await app.tap('操作')
      await app.screen.getByRole('article').first().click()
      await app.tap('删除')
    },
    send: (app) => app.dismiss('确认删除吗？'),
    count: ({ world }) => world.records.length,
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
    count: ({ world }) => world.records.length,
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
  },
  'a missing punch that a worker asks for': {
    path: '/api/project_attend/repair_save',
    async prepare(app) {
      await app.row('项目消息').click()
      await app.row('王有福申请补卡').first().click()
      await app.tap('同意')
    },
    send: (app) => app.dismiss('同意该次补卡申请?'),
    count: ({ world }) => world.workerClocks.filter(({ is_repair }) => is_repair === 2).length,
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
    send: (app) => app.dismiss('仅删除本部位的记录'),
    count: (server) => partsOf(server)[0]?.works[0]?.reports.length ?? 0,
  },
}

for (const [name, { by = master, path, seed, prepare, send, count }] of Object.entries(writes)) {
  test(`${name}: one tap, one effect`, async ({ app, page, server }) => {
    seed?.(server)
    await app.startAs(by)
    await prepare(app, page, server)
    const before = count(server)
    server.spoil(path, ARRIVED)
    await send(app)
    await expect.poll(() => server.requests(path).length).toBe(1)
    await expect(page.locator('.blocking')).toHaveCount(0)
    expect([Math.abs(count(server) - before), await app.dialog.isVisible()]).toEqual([1, false])
  })
}

import type { Page } from '@playwright/test'
import { timedShift } from '../service/areas/attendance/days.ts'
import { missedStart, newGroup, newShift } from '../service/areas/attendance/seed.ts'
import type { HeldGroup } from '../service/areas/attendance/world.ts'
import { addFile, addRecord, drawing } from '../service/areas/records/seed.ts'
import type { TestServer } from '../service/testServer.ts'
import type { ClockRecord } from '../src/server/types/index.ts'
import { DAY, getLocalTime, SECOND, timeOf } from '../src/lib/time.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { decide, openTodo, openTodos, step, todo } from './flowDriver.ts'
import { drawPicture } from './pictures.ts'

const { foreman, master } = DEMO_PEOPLE
const CLOCK = '/application/attend/clock'

interface Stage {
  app: App
  page: Page
  server: TestServer
}

/** On the phone and at the service. Timers do not notice, as in a phone that was locked. */
async function setTime({ page, server: { world } }: Stage, text: string): Promise<void> {
  const offset = timeOf(text) - Date.now()
  world.now = () => Date.now() + offset
  await page.clock.setSystemTime(timeOf(text))
}

/** The foreman works on this shift every day, and nobody has clocked in yet. */
function setShift(
  { server: { world } }: Pick<Stage, 'server'>,
  periods: string[],
  own: Partial<HeldGroup> = {},
) {
  const shift = newShift(world, '班次', ...periods)
  const groups = [newGroup(world, '工程部考勤组', [foreman], shift, own)]
  const rules =
    world.attendPlans[0]?.rules.map((rule) => ({ ...rule, group_ids: groups.map(({ id }) => id) })) ?? []
  world.attendPlans = [{ companyId: '11', from: '2020-01-01', groups, shifts: [shift], rules }]
  world.punches = []
}

/** The phone's clock can be moved from then on. */
async function setScene(stage: Stage, time: string, periods: string[]) {
  setShift(stage, periods)
  await stage.page.clock.install({ time: timeOf(time) })
  await setTime(stage, time)
}

async function openClock(app: App, person = foreman) {
  await app.startAs(person)
  await app.openApplication('考勤打卡')
  await expect(app.heading(person.username)).toBeVisible()
}

/** The big button, by what it offers. */
const punch = (app: App, label: string) => app.row(new RegExp(`^${label} ?\\d\\d:\\d\\d:\\d\\d`))
const card = (app: App, title: string) => app.screen.getByRole('article').filter({ hasText: title })

test('one tap clocks in, a second one at once is refused, and the manager sees it', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  const stage = { app, page, server }
  await setScene(stage, '2026-05-20 08:20', ['08:30-17:30'])
  await openClock(app)
  await expect(app.screen).toContainText('云杉路88号')
  expect(server.requests('/v3/geocode/regeo')[0]?.token).toBe('')
  await punch(app, '上班打卡').dblclick()
  await expect(app.toast).toContainText('打卡成功')
  await expect(card(app, '上班打卡 08:30')).toContainText(/08:2\d ?已打卡/)
  await punch(app, '下班打卡').click()
  await expect(app.toast).toContainText('操作过于频繁')
  expect(server.requests(CLOCK).map(({ fields }) => fields)).toMatchObject([
    { is_late: 0, type: 1, from_type: 'start' },
  ])

  await otherApp.screen.page().clock.install({ time: timeOf('2026-05-20 08:25') })
  await openClock(otherApp, master)
  await otherApp.tab('统计').click()
  await otherApp.tap('查看全部')
  await expect(otherApp.screen).toContainText('1/1')
})

test('a late punch keeps its reason until the server has taken it, and is there once', async ({
  app,
  page,
  server,
}) => {
  const { world } = server
  await setScene({ app, page, server }, '2026-05-20 08:45', ['08:30-17:30'])
  await openClock(app)
  await punch(app, '上班打卡').click()
  const reason = page.getByRole('textbox', { name: '备注' })
  await reason.fill('路上堵车')
  server.spoil(CLOCK, { refuse: { code: 0, msg: '系统繁忙' } })
  await app.tap('迟到打卡')
  await app.confirm('系统繁忙')
  await expect(reason).toHaveValue('路上堵车')
  server.spoil(CLOCK, { drop: true })
  await app.tap('迟到打卡')
  await expect(app.dialog).toContainText('可能已提交成功')
  // The server takes it after the last look.
  const record = server.requests(CLOCK).at(-1)?.fields as ClockRecord
  world.punches.push({ userId: foreman.id, companyId: '11', day: '2026-05-20', record })
  await app.confirm('可能已提交成功')
  await expect(reason).toBeHidden()
  await expect(card(app, '上班打卡 08:30')).toContainText(/08:4\d ?迟到/)
  expect(world.punches.map((held) => held.record)).toMatchObject([
    { is_late: 1, late_time: '15', outside_remark: '路上堵车' },
  ])
})

test('if the group has got another shift meanwhile, a late punch is tapped again, and keeps its reason', async ({
  app,
  page,
  server,
}) => {
  await setScene({ app, page, server }, '2026-05-20 08:45', ['08:30-17:30'])
  await openClock(app)
  await punch(app, '上班打卡').click()
  await page.getByRole('textbox', { name: '备注' }).fill('路上堵车')
  const [plan] = server.world.attendPlans
  const shift = newShift(server.world, '新班次', '08:00-17:00')
  plan?.shifts.push(shift)
  Object.assign(plan?.groups[0] ?? {}, { wednesday: shift.id })
  await app.tap('迟到打卡')
  await expect(app.toast).toContainText('打卡时段已更新')
  await punch(app, '上班打卡').click()
  await app.tap('迟到打卡')
  await expect(app.toast).toContainText('打卡成功')
  expect(server.world.punches.map(({ record }) => record)).toMatchObject([
    { shift_id: shift.id, is_late: 2, late_time: '45', outside_remark: '路上堵车' },
  ])
})

test('a punch that was taken is told and shown, also where the connection breaks just after it', async ({
  app,
  page,
  server,
}) => {
  await setScene({ app, page, server }, '2026-05-20 08:20', ['08:30-17:30'])
  await openClock(app)
  await expect(punch(app, '上班打卡')).toBeVisible()
  const INDEX = '/application/attend/index'
  const before = server.requests(INDEX).length
  server.spoil(INDEX, { drop: true })
  await punch(app, '上班打卡').click()
  await expect(app.toast).toContainText('打卡成功')
  await expect.poll(() => server.requests(INDEX).length).toBe(before + 1)
  await expect(card(app, '上班打卡 08:30')).toContainText('已打卡')
  await expect(app.dialog).toHaveCount(0)
})

test('the reason for a late punch that was dropped goes with no other punch', async ({
  app,
  page,
  server,
}) => {
  const stage = { app, page, server }
  await setScene(stage, '2026-05-20 08:45', ['08:30-12:00', '13:00-17:30'])
  await openClock(app)
  const reason = page.getByRole('textbox', { name: '备注' })
  const drop = async () => {
    await app.goBack()
    await expect(reason).toBeHidden()
  }
  await punch(app, '上班打卡').click()
  await reason.fill('路上堵车')
  await drop()
  await punch(app, '上班打卡').click()
  await expect(reason).toHaveValue('路上堵车')
  await reason.fill('')
  // A phone ends the app behind its camera.
  await app.reload()
  await reason.fill('没赶上车')
  await drop()

  await app.reload()
  await expect(punch(app, '上班打卡')).toBeVisible()
  await setTime(stage, '2026-05-20 13:10')
  await app.row(/^上班打卡 ?13:10/).click()
  await expect(reason).toHaveValue('')
  await app.tap('迟到打卡')
  await expect(card(app, '上班打卡 13:00')).toContainText('迟到')
  expect(server.world.punches[0]?.record).toMatchObject({ outside_remark: '', outside_image: '' })

  await setTime(stage, '2026-05-20 16:00')
  await punch(app, '下班打卡').click()
  await expect(reason).toBeVisible()
  // Left open until the next day, it is sent as no other punch.
  await setTime(stage, '2026-05-21 08:20')
  await app.tap('早退打卡')
  await expect(app.toast).toContainText('打卡时段已更新')
  await expect(reason).toBeHidden()
  expect(server.world.punches).toHaveLength(1)
})

test('the words of the button stay in its circle where Android enlarges all text', async ({ app, page }) => {
  await openClock(app)
  await page.addStyleTag({ content: 'html body { -webkit-text-size-adjust: 150% }' })
  const button = app.screen.getByRole('button', { name: /打卡 ?\d\d:\d\d:\d\d/ })
  const [circle, words] = [await button.boundingBox(), await button.getByText('打卡').boundingBox()]
  if (!circle || !words) throw new Error('Not in sight')
  const toCorner = Math.hypot(words.width / 2, circle.y + circle.height / 2 - words.y)
  expect(toCorner).toBeLessThan(circle.width / 2)
})

test('a punch in time is not replaced from a second phone that has not heard of it', async ({
  app,
  page,
  server,
}) => {
  const stage = { app, page, server }
  const INDEX = '/application/attend/index'
  await setScene(stage, '2026-05-20 08:20', ['08:30-17:30'])
  await openClock(app)
  await expect(punch(app, '上班打卡')).toBeVisible()
  server.spoil(INDEX, { delay: new Promise(() => undefined) })
  await setTime(stage, '2026-05-20 08:45')
  await expect.poll(() => server.requests(INDEX)).toHaveLength(2)

  const member = { userId: foreman.id, companyId: '11' }
  const day = '2026-05-20'
  const record: ClockRecord = {
    user_id: foreman.id,
    section_id: timedShift(server.world, member, day)?.section[0]?.id,
    number: 1,
    from_type: 'start',
    clock_time: timeOf(`${day} 08:25`) / SECOND,
    address: '',
    latitude: 0,
    longitude: 0,
    type: 1,
  }
  server.world.punches.push({ ...member, day, record })
  await punch(app, '上班打卡').click()
  await app.tap('迟到打卡')
  await expect(app.toast).toContainText('打卡时段已更新')
  await expect(punch(app, '下班打卡')).toBeVisible()
  expect(server.requests(CLOCK)).toHaveLength(0)
})

test('a night shift is judged by its own day, before and after midnight', async ({ app, page, server }) => {
  const stage = { app, page, server }
  await setScene(stage, '2026-05-20 21:50', ['22:00-06:00'])
  await openClock(app)
  await setTime(stage, '2026-05-20 22:05')
  await punch(app, '上班打卡').click()
  await app.tap('迟到打卡')
  await expect(card(app, '上班打卡 22:00')).toContainText('22:05 迟到')

  await setTime(stage, '2026-05-21 05:50')
  await punch(app, '下班打卡').click()
  await app.tap('早退打卡')
  await expect(card(app, '下班打卡 06:00')).toContainText('05:50 早退')
  await setTime(stage, '2026-05-21 06:10')
  await app.tap('更新打卡')
  await page.getByRole('dialog').getByRole('button', { name: '更新打卡' }).click()
  await expect(card(app, '下班打卡 06:00')).toContainText(/06:1\d ?已打卡/)
  expect(server.world.punches.map(({ day, record }) => [day, record.late_time, record.early_time])).toEqual([
    ['2026-05-20', '5', 0],
    ['2026-05-20', 0, '10'],
    ['2026-05-20', 0, 0],
  ])

  await app.tab('统计').click()
  await page.getByRole('gridcell', { name: '20' }).click()
  await expect(app.screen).toContainText('共2次卡')
  await expect(app.screen.getByRole('listitem')).toHaveText([/上班 22:05 ?迟到/, /下班 06:1\d/])
})

test('whoever adds the end of the morning after lunch still ends the day in the evening', async ({
  app,
  page,
  server,
}) => {
  const stage = { app, page, server }
  await setScene(stage, '2026-05-20 07:55', ['08:00-12:00', '13:00-17:00'])
  await openClock(app)
  await punch(app, '上班打卡').click()
  await expect(card(app, '上班打卡 08:00')).toContainText('已打卡')
  await setTime(stage, '2026-05-20 12:50')
  await expect(punch(app, '上班打卡')).toBeVisible()
  await punch(app, '上班打卡').click()
  await expect(card(app, '上班打卡 13:00')).toContainText('已打卡')
  await card(app, '下班打卡 12:00').getByRole('button', { name: '更新打卡' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '更新打卡' }).click()
  await expect(card(app, '下班打卡 12:00')).toContainText('已打卡')
  await setTime(stage, '2026-05-20 17:05')
  await punch(app, '下班打卡').click()
  await expect(card(app, '下班打卡 17:00')).toContainText('已打卡')

  await setTime(stage, '2026-05-21 07:50')
  await expect(punch(app, '上班打卡')).toBeVisible()
  await expect(card(app, '上班打卡 08:00')).toContainText('未打卡')
})

test('a phone that wakes up on the next day without a network shows the day as soon as it has one', async ({
  app,
  page,
  server,
}) => {
  const stage = { app, page, server }
  await setScene(stage, '2026-05-20 17:35', ['08:30-17:30'])
  await openClock(app)
  await expect(punch(app, '下班打卡')).toBeVisible()
  await page.context().setOffline(true)
  await setTime(stage, '2026-05-21 08:20')
  await expect(punch(app, '打卡')).toBeVisible()
  await page.context().setOffline(false)
  await expect(punch(app, '上班打卡')).toBeVisible()
})

test('outside of every place, a punch takes a photo and a remark', async ({ app, page, server }) => {
  setShift({ server }, ['08:30-17:30'], {
    location: [],
    enable_outside_camera: 1,
    enable_outside_remark: 1,
  })
  // The page that sends the punch finds the address which the clock has not got.
  server.spoil('/v3/geocode/regeo', { drop: true })
  await openClock(app)
  // The map comes by itself once the network is back.
  await page.route('**/leaflet-*.js', (route) => route.abort(), { times: 2 })
  await punch(app, '外勤打卡').click()
  await expect(page.getByRole('group', { name: '地图' }).getByRole('img').first()).toBeVisible()
  const send = app.row(/\d 外勤打卡$/)
  await send.click()
  await expect(app.toast).toContainText('请上传拍照!')
  const { buffer, mimeType } = await drawPicture(page, 'site.jpg', { width: 60, height: 40 })
  server.spoil('bucket POST', { drop: true })
  await app.choosePicture('拍照（必填）', buffer, mimeType)
  await expect(app.screen).toContainText('picture.jpeg上传失败')
  let goOn = () => {}
  server.spoil('bucket POST', { delay: new Promise<void>((resolve) => (goOn = resolve)) })
  await app.tap('重试')
  // Nobody has to wait for the photo before they write the remark.
  await page.getByRole('textbox', { name: '备注' }).click()
  goOn()
  await expect(page.getByAltText('已拍的照片')).toBeVisible()
  await send.click()
  await expect(app.toast).toContainText('请填写备注!')
  await page.getByRole('textbox', { name: '备注' }).fill('在甲方开会')
  await send.click()
  await expect(app.heading(foreman.username)).toBeVisible()
  await expect(app.screen.getByLabel('外勤')).toBeVisible()
  expect(server.world.punches.map(({ record }) => record)).toMatchObject([
    { type: 2, outside_remark: '在甲方开会', address: expect.stringContaining('云杉路88号') },
  ])
})

test('an outside punch that was left open until the evening is not sent as that of the evening', async ({
  app,
  page,
  server,
}) => {
  const stage = { app, page, server }
  await setScene(stage, '2026-05-20 08:20', ['08:30-17:30'])
  for (const group of server.world.attendPlans.flatMap(({ groups }) => groups)) group.location = []
  await openClock(app)
  await punch(app, '外勤打卡').click()
  await expect(app.screen).toContainText('上班打卡 08:30')
  const remark = page.getByRole('textbox', { name: '备注' })
  await remark.fill('在甲方开会')

  await setTime(stage, '2026-05-20 17:35')
  const send = app.row(/\d 外勤打卡$/)
  await send.click()
  await expect(app.toast).toContainText('打卡时段已更新，请核对后再打卡')
  await expect(remark).toHaveValue('在甲方开会')
  expect(server.requests(CLOCK)).toHaveLength(0)

  await remark.fill('')
  await app.goBack()
  await punch(app, '外勤打卡').click()
  await expect(app.screen).toContainText('下班打卡 17:30')
  await remark.fill('在甲方开会')
  await send.click()
  await expect(card(app, '下班打卡 17:30')).toContainText(/17:3\d ?已打卡/)
  expect(server.world.punches.map(({ record }) => record)).toMatchObject([
    { from_type: 'end', is_early: 0, type: 2, outside_remark: '在甲方开会' },
  ])
})

test('whoever has not allowed the position is led to the settings, and clocks in afterwards', async ({
  app,
  page,
  server,
}) => {
  setShift({ server }, ['08:30-17:30'])
  const doubleAnswers = { isPositionAllowed: false }
  await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false }, doubleAnswers })
  await app.startAs(foreman)
  await app.openApplication('考勤打卡')
  await expect(app.dialog).toContainText('您没有开启定位权限')
  await app.tap('去开启')
  await expect.poll(() => app.deviceCalls('openAppSettings')).toHaveLength(1)
  await expect(app.screen).toContainText('请检查手机的定位服务和定位权限')
  await punch(app, '打卡').click()
  await expect(app.dialog).toContainText('您没有开启定位权限')
  expect(server.requests(CLOCK)).toHaveLength(0)

  await page.evaluate(() => {
    const position = { latitude: 30.2746, longitude: 120.0227 }
    Object.assign(window.deviceDouble?.answers ?? {}, { isPositionAllowed: true, position })
  })
  await app.tap('去开启')
  await punch(app, '打卡').click()
  await expect(app.screen).toContainText('云杉路88号')
})

test.describe("in an iPhone's browser", () => {
  test.use({ userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 16_6 like Mac OS X) Safari/604.1' })

  test('whoever has refused the position is asked again after a look at the settings', async ({
    app,
    page,
    server,
  }) => {
    setShift({ server }, ['08:30-17:30'])
    // Such a browser refuses until the page is loaded anew, and `permissions` does not tell.
    await page.addInitScript(() => {
      function getCurrentPosition(find: (found: object) => void, fail: (error: object) => void) {
        const [load] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
        if (load?.type === 'reload') find({ coords: { latitude: 30.2746, longitude: 120.0227 } })
        else fail({ code: 1 })
      }
      Object.defineProperty(navigator, 'geolocation', { value: { getCurrentPosition } })
      Object.defineProperty(navigator, 'permissions', { value: { query: () => ({ state: 'prompt' }) } })
    })
    await app.useSettings({ demoPosition: undefined })
    await app.startAs(foreman)
    await app.openApplication('考勤打卡')
    await expect(app.dialog).toContainText('您没有开启定位权限')
    await app.tap('去开启')
    await expect(app.dialog).toContainText('在浏览器的网站设置中允许本网站定位')
    await app.tap('确认')
    await expect(app.screen).toContainText('科技大道15号')
  })
})

async function pickYesterday({ app, page }: Pick<Stage, 'app' | 'page'>) {
  await app.tab('统计').click()
  const yesterday = new Date(Date.now() - DAY)
  if (yesterday.getMonth() !== new Date().getMonth())
    await page.getByRole('button', { name: '上个月' }).click()
  await page.getByRole('gridcell', { name: String(yesterday.getDate()), exact: true }).click()
}

test('a missed punch becomes a card, which somebody else passes', async ({ app, otherApp, page, server }) => {
  await openClock(app)
  await pickYesterday({ app, page })
  await app.tap('处理异常')
  await expect(app.screen).toContainText('17:30 缺卡')
  await app.field('补卡理由').fill('手机没电')
  await app.tap('添加图片')
  const { buffer, mimeType } = await drawPicture(page, 'site.jpg', { width: 60, height: 40 })
  await app.choosePicture('选择图片', buffer, mimeType)
  await expect(app.button('查看第1张')).toBeVisible()
  await app.button('发起').dblclick()
  await expect(card(app, '手机没电')).toBeVisible()
  expect(server.requests('/application/repair/apply')).toHaveLength(1)

  await openTodos(otherApp, master)
  await openTodo(otherApp, '手机没电')
  await expect(otherApp.screen).toContainText('白班 08:30-17:30')
  await expect(otherApp.button('查看第1张')).toBeVisible()
  await decide(otherApp, '通过')
  await otherApp.expectPage('home/listDetail')
  await expect(todo(otherApp, '手机没电')).toHaveCount(0)

  await app.tap('返回')
  await app.tap('已补卡')
  await expect(app.screen).toContainText('手机没电')
  await expect(step(app, '负责人审批')).toContainText('已审批')
})

test('a card for another time than that of the shift asks first, and its punch survives a reload', async ({
  app,
  page,
  server,
}) => {
  server.world.punches = []
  await app.startAs(foreman)
  await app.openApplication('补卡申请')
  const [year, month, day] = getLocalTime((Date.now() - DAY) / SECOND).split('-')
  await app.turnTo('补卡时间', `${year}年`, `${month}月`, `${day}日`, '20时', '00分')
  await expect(app.screen).toContainText('08:30 缺卡')
  await app.tap('发起')
  await expect(app.dialog).toContainText('补卡时间20:00与第1次上班 08:30不同')
  await app.dialog.getByRole('button', { name: '取消' }).click()
  await app.tap('更换补卡班次')
  await page.getByRole('dialog').getByRole('button', { name: '17:30 缺卡' }).click()
  await app.reload()
  await expect(app.screen).toContainText('17:30 缺卡')
  await app.tap('发起')
  await expect(app.tab('查看数据')).toHaveAttribute('aria-selected', 'true')
  expect(server.requests('/application/repair/apply')).toHaveLength(1)
})

test('a card is changed, voided, deleted and restored', async ({ app, server }) => {
  const { world } = server
  const day = getLocalTime((Date.now() - 5 * DAY) / SECOND)
  world.records = []
  world.punches = []
  const record = addRecord(world, missedStart(world, foreman, day, '忘记打卡'))
  record.main.tupian = [addFile(world, '现场', 'png', drawing('#dcebf7'))]
  await app.startAs(foreman)
  await app.openApplication('补卡申请')
  await expect(app.button('发起')).toBeDisabled()
  await app.tab('查看数据').click()

  await app.row('提交的补卡申请').click()
  await app.tap('修改')
  const reason = app.field('补卡理由')
  await expect(reason).toHaveValue('忘记打卡')
  await expect(app.screen).toContainText('08:30 缺卡')
  await reason.fill('在工地验收')
  await app.tap('发起')
  await expect(card(app, '在工地验收')).toBeVisible()
  // With the same approvers, the running flow goes on.
  expect(server.requests('/application/repair/apply')[0]?.fields).not.toHaveProperty('flow')
  expect(world.messages[0]?.record.content).toMatchObject([{}, { value: '在工地验收' }])
  // The card still has its picture.
  expect(server.requests('/oss/file/del')).toEqual([])

  await app.row('提交的补卡申请').click()
  await app.tap('作废')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(card(app, '在工地验收')).toContainText('作废')

  await app.tap('操作')
  await app.tap('删除')
  await expect(app.toast).toHaveText('请选择需要删除的数据')
  await app.tap('全选')
  await app.tap('删除')
  await app.confirm('确认删除吗？')
  await expect(app.screen.getByRole('article')).toHaveCount(0)
  await app.tap('取消')
  await app.tap('返回')
  await app.openFromMe('回收站')
  await app.row('在工地验收').click()
  await expect(app.screen).toContainText('白班 08:30-17:30')
  await app.tap('恢复')
  await app.confirm('确定要恢复该流程吗？')
  await expect.poll(() => world.records).toEqual([record])
})

test('weeks and months are stepped through across the year, and never into the future', async ({
  app,
  page,
  server,
}) => {
  await setScene({ app, page, server }, '2026-01-03 12:00', ['08:30-17:30'])
  await openClock(app)
  await app.tab('统计').click()
  await app.row('01月汇总').click()
  await app.tap('下一月')
  await expect(app.toast).toContainText('不能选择未来的日子')
  await app.tap('上一月')
  await expect(app.screen).toContainText('2025.12')
  await app.tap('周')
  await expect(app.screen).toContainText('12-29至1-4')
  await app.tap('下一周')
  await expect(app.toast).toContainText('不能选择未来的日子')
  await app.tap('上一周')
  await expect(app.screen).toContainText('12-22至12-28')
  await expect
    .poll(() => server.requests('/application/attend/total_detail').at(-1)?.fields)
    .toEqual({ start_time: '2025-12-22', end_time: '2025-12-28' })
})

test('statistics that did not load show no figures of another time, and are asked for again', async ({
  app,
  server,
}) => {
  const refuse = { code: 0, msg: '系统繁忙' }
  await openClock(app, master)
  server.spoil('/application/attend/team_day', { refuse })
  await app.tab('统计').click()
  await app.confirm('系统繁忙')
  await expect(app.screen.getByText('缺卡(人)')).toHaveCount(0)
  await app.tap('重试')
  await expect(app.screen.getByText('缺卡(人)')).toBeVisible()

  server.spoil('/application/attend/total', { refuse })
  await app.tab('我的统计').click()
  await app.confirm('系统繁忙')
  await app.tap('重试')
  await expect(app.screen).toContainText('工时')

  await app.row('月汇总').click()
  await expect(app.screen).toContainText('出勤天数')
  server.spoil('/application/attend/total_detail', { refuse })
  await app.tap('上一月')
  await app.confirm('系统繁忙')
  await expect(app.screen).not.toContainText('出勤天数')
  await app.tap('重试')
  await expect(app.screen).toContainText('出勤天数')
})

import type { Page } from '@playwright/test'
import type { MsgMethod, MsgRecord } from '@/server/types'
import { messagesOf } from '../service/areas/messages/messages.ts'
import { deliver, newNotice } from '../service/areas/notices/notices.ts'
import { addRecord, purchase } from '../service/areas/records/seed.ts'
import { sendFrame, sendMessage, sendSystemMessage } from '../service/post.ts'
import type { TestServer } from '../service/testServer.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { decide, openTodo } from './flowDriver.ts'

const { master, manager, foreman } = DEMO_PEOPLE
const BATCH = '/ms/msg/lists'
const OLDER = '/ms/msg/index'

function send(
  { world }: TestServer,
  title: string,
  more: Partial<MsgRecord> = {},
  method: MsgMethod = 'backlog',
) {
  return sendMessage(world, foreman.id, method, {
    title,
    company_id: '11',
    genre: 1,
    skip_id: title,
    ...more,
  })
}

function lastSent({ world }: TestServer) {
  const [sent] = world.messages
  if (!sent) throw new Error('Nothing has been sent')
  return sent.record
}

/** Makes a purchase, which the foreman is to decide on. Gives the to-do. */
function submit(server: TestServer, reason: string) {
  addRecord(server.world, { ...purchase(reason, '安全网', 1, foreman.id), by: manager.id })
  return lastSent(server)
}

/** Sends the foreman a notice. Gives the message. */
function announce(server: TestServer, title: string, id: string) {
  const values = { gonggaobiaoti: title, gonggaoneirong: '请互相转告', jieshouren: [{ user_id: foreman.id }] }
  const notice = newNotice(id, '11', values)
  server.world.notices.push(notice)
  deliver(server.world, notice)
  return lastSent(server)
}

/** "消息0" is the newest. */
function seedOnly(
  server: TestServer,
  count: number,
  more: (index: number) => Partial<MsgRecord> = () => ({}),
) {
  server.world.messages = []
  const now = Date.now()
  for (let index = 0; index < count; index++)
    send(server, `消息${index}`, { send_time: now - 1000 * (index + 1), ...more(index) })
}

const cards = (app: App) => app.screen.getByRole('article')
const card = (app: App, text: string | RegExp) => cards(app).getByRole('button', { name: text })
const titlesShown = async (app: App) =>
  (await cards(app).allInnerTexts()).map((text) => /消息\d+/.exec(text)?.[0])

async function scrollToEnd(app: App) {
  await expect(async () => {
    await cards(app).last().scrollIntoViewIfNeeded()
    await expect(app.screen.getByText('- 加载完毕 -')).toBeVisible({ timeout: 50 })
  }).toPass({ intervals: [0] })
}

const comeOnline = (page: Page) => page.evaluate(() => window.dispatchEvent(new Event('online')))

test('a message shows at once; reading and handling lower the right counts; a reload shows the same', async ({
  app,
  page,
  server,
}) => {
  await app.startAs(foreman)
  const todo = submit(server, '塔吊进场')
  const notice = announce(server, '停水通知', 'a&b#100%')
  send(server, '别家的事', { company_id: '12' })
  await expect(app.row('待办事项 4 林晓雯提交的采购申请 刚刚')).toBeVisible()

  await app.row('公告 2').click()
  await card(app, '停水通知').dblclick()
  await expect(app.row('1人已读')).toBeVisible()
  await app.tap('返回')
  await expect(page.getByRole('img', { name: '未读' })).toHaveCount(1)
  await app.tap('返回')

  // What is there can be opened before the server has said whether there are older ones.
  for (const delay of [1, 2].map(() => new Promise(() => {}))) server.spoil(OLDER, { delay })
  await app.row('待办事项').click()
  await openTodo(app, '塔吊进场')
  await app.tap('返回')
  await app.tap('返回')
  await app.row('待办事项 4').click()
  await openTodo(app, '塔吊进场')
  await decide(app, '通过')
  await expect(cards(app)).toHaveCount(3)
  await app.tab('已处理').click()
  await expect(cards(app).first()).toContainText(/塔吊进场.*已处理/)
  await app.tap('返回')

  await expect(page).toHaveURL(/#\/pages\/index$/)
  await app.reload()
  await expect(app.row('待办事项 3')).toBeVisible()
  await expect(app.row('公告 1')).toBeVisible()
  expect([todo, notice]).toMatchObject([{ is_read: 1, status: 2 }, { is_read: 1 }])
  expect(server.requests('/ms/msg/read')).toHaveLength(2)
  expect(server.requests('/ms/msg/status')).toHaveLength(1)
})

test('what was handled or read at a PC is so here, once the user is back or its tab is shown', async ({
  app,
  page,
  server,
}) => {
  const { world } = server
  // A batch reaches back by a minute.
  seedOnly(server, 34, (index) => ({ send_time: Date.now() - (index + 2) * 60_000 }))
  submit(server, '塔吊进场')
  const read = [send(server, '已在电脑上读过', {}, 'project'), announce(server, '停水通知', 'n')]
  const readEarly = announce(server, '停电通知', 'e')
  await app.startAs(foreman)
  await expect(app.row('待办事项 35')).toBeVisible()
  const handle = (...titles: string[]) => {
    for (const { record } of world.messages) if (titles.includes(record.title ?? '')) record.status = 2
  }

  handle('消息0', '消息7')
  readEarly.is_read = 1
  await comeOnline(page)
  await expect(app.row('待办事项 33')).toBeVisible()
  await expect(app.row('公告 1')).toBeVisible()
  await app.row('待办事项').click()
  await app.expectPage('home/listDetail')
  await expect(card(app, /消息7$/)).toBeHidden()
  await openTodo(app, '塔吊进场')
  handle('消息1')
  await app.tap('返回')
  await app.expectPage('home/listDetail')
  await expect(card(app, /消息1$/)).toBeHidden()

  await app.tab('已处理').click()
  await expect.poll(async () => (await titlesShown(app)).sort()).toEqual(['消息0', '消息1', '消息7'])
  await expect(app.screen).toContainText('- 加载完毕 -')
  server.spoil(OLDER, { drop: true })
  await app.tab('待处理').click()
  await expect.poll(() => titlesShown(app)).toContain('消息2')
  await app.tap('返回')
  await expect(app.row('待办事项 32')).toBeVisible()

  for (const record of read) record.is_read = 1
  await app.row('项目消息 1').click()
  await expect(app.screen).toContainText('哎呀,是空的~')
  await app.tap('返回')
  await expect(app.row(/^项目消息$/)).toBeVisible()
  await app.row('公告 1').click()
  await app.expectPage('home/listDetail')
  await app.tap('返回')
  await expect(app.row(/^公告$/)).toBeVisible()

  // On the other tabs, its user may have voided what a to-do is about. The other to-do stands below the first page.
  handle('消息2', '消息33')
  await app.tab('工作台').click()
  await app.tab('首页').click()
  await expect(app.row('待办事项 30')).toBeVisible()
  await expect(app.dialog).toBeHidden()
})

test('with the socket cut again and again and batches failing, the list ends equal to the service', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  seedOnly(server, 0)
  await page.clock.install()
  await app.startAs(foreman)
  await app.row('待办事项').click()
  await expect(app.screen).toContainText('真棒！您已完成全部待办事项了哟~')

  const seed = Date.now() % 100_000
  test.info().annotations.push({ type: 'seed', description: String(seed) })
  let random = seed + 1
  const happens = (share: number) => (random = (random * 48_271) % 2_147_483_647) / 2_147_483_647 < share
  const start = Date.now() - 1_000_000
  for (let count = 0; count < 90; count++) {
    // Three at each instant, and some that bear an earlier stamp than what was sent before them.
    const lateness = happens(0.1) ? 50_000 : 0
    send(server, `消息${count}`, { send_time: start + Math.floor(count / 3) - lateness })
    if (happens(0.2)) for (const socket of server.world.sockets) socket.cut()
    if (happens(0.12)) server.spoil(BATCH, happens(0.5) ? { drop: true } : { delay: 40, afterEffect: true })
    await (happens(0.3) ? comeOnline(page) : page.evaluate(() => undefined))
  }

  const onServer = messagesOf(server.world, foreman.id, '11', 'backlog').map(({ title }) => title)
  await app.tap('返回')
  await expect(async () => {
    await page.clock.runFor(20_000)
    await expect(app.row('待办事项 90')).toBeVisible({ timeout: 300 })
  }).toPass({ intervals: [0] })
  await app.row('待办事项').click()
  await scrollToEnd(app)
  expect((await titlesShown(app)).sort()).toEqual(onServer.sort())
  await expect(app.dialog).toBeHidden()
})

test('a list pages on beyond the cache, past ten messages of one record and a failed page', async ({
  app,
  server,
}) => {
  test.slow()
  seedOnly(server, 135, (index) =>
    index >= 100 && index < 122 ? { skip_id: 'same' } : index < 3 ? { skip_id: '' } : {},
  )
  await app.startAs(foreman)
  await expect(app.row('待办事项 99+')).toBeVisible()
  await app.reload()
  const before = server.requests(OLDER).length
  const asked = () => server.requests(OLDER).slice(before)
  await app.row('待办事项').click()
  await expect(cards(app).first()).toBeVisible()
  // The start checks five pages, and the tab one. Older messages are asked for only when the cache is at its end.
  await expect.poll(() => asked().length).toBe(6)

  server.spoil(OLDER, { drop: true })
  await expect(async () => {
    if (asked().length === 6) await cards(app).last().scrollIntoViewIfNeeded({ timeout: 500 })
    await expect(app.dialog).toBeVisible({ timeout: 50 })
  }).toPass({ intervals: [0] })
  await app.confirm('网络连接失败')
  await app.tap('加载失败，点击重试')
  await scrollToEnd(app)
  const expected = Array.from({ length: 135 }, (_, index) => index).filter(
    (index) => index <= 100 || index >= 122,
  )
  expect(await titlesShown(app)).toEqual(expected.map((index) => `消息${index}`))
})

test('an open list takes new messages without moving its rows, keeps its place per tab, and filters', async ({
  app,
  page,
  server,
}) => {
  // Each stands under a time of its own.
  const minutesAgo = (index: number) => Date.now() - index * 60_000
  seedOnly(server, 30, (index) => ({ genre: index % 10 === 9 ? 2 : 1, send_time: minutesAgo(index) }))
  await app.startAs(foreman)
  await app.row('待办事项').click()
  const row = card(app, /消息9$/)
  await row.scrollIntoViewIfNeeded()
  await expect(cards(app)).toHaveCount(20)
  const place = await row.boundingBox()
  for (const title of ['消息100', '消息101']) send(server, title)
  await expect(cards(app)).toHaveCount(22)
  expect((await row.boundingBox())?.y).toBeCloseTo(place?.y ?? NaN, -0.5)

  await app.tab('已处理').click()
  await expect(app.screen).toContainText('哎呀,是空的~')
  await app.tab('待处理').click()
  await expect(row).toBeInViewport()

  await app.tap('搜索')
  await page.getByRole('dialog').getByText('抄送').click()
  await app.tap('确定')
  await expect.poll(() => titlesShown(app)).toEqual(['消息9', '消息19', '消息29'])
  await app.tap('搜索')
  await page.getByRole('dialog').getByRole('searchbox').fill('塔吊')
  await app.tap('确定')
  await expect(app.screen).toContainText('哎呀,是空的~')
  await app.tap('搜索')
  await page.getByRole('dialog').getByRole('searchbox').fill('息2')
  await app.tap('确定')
  await expect.poll(() => titlesShown(app)).toEqual(['消息29'])
  await app.tap('移除抄送')
  await scrollToEnd(app)
  await expect(cards(app)).toHaveCount(11)
})

test('a start without a network offers to try again, and goes on from the step that failed', async ({
  app,
  server,
}) => {
  for (const path of ['/api/user/info', '/api/app/index', '/api/app/index'])
    server.spoil(path, { drop: true })
  await app.storeSession(foreman)
  await app.open()
  await app.confirm('网络连接失败')
  await app.tap('重试')
  await app.confirm('网络连接失败')
  await expect(app.button('消息加载失败，点击重试')).toBeVisible()
  expect(server.requests('/api/app/index')).toHaveLength(2)

  await app.tap('系统消息')
  await app.tap('返回')
  await expect(app.row('待办事项 3')).toBeVisible()
  await expect(app.button('消息加载失败，点击重试')).toBeHidden()
  expect(server.requests('/api/user/info')).toHaveLength(2)
})

test('groups are sorted and hidden; a message does not disturb the drag, and a failure undoes its change', async ({
  app,
  page,
  server,
}) => {
  const names = () => app.screen.getByRole('listitem').allTextContents()
  async function dragOnto(name: string, other: string, meanwhile?: () => Promise<unknown>) {
    await app.button(`拖动${name}`).hover()
    await page.mouse.down()
    const box = await app.button(`拖动${other}`).boundingBox()
    await page.mouse.move(box?.x ?? 0, (box?.y ?? 0) + 25, { steps: 4 })
    await meanwhile?.()
    await page.mouse.up()
  }
  await app.startAs(foreman)
  await app.tap('设置')
  await dragOnto('报表', '待办事项', async () => {
    send(server, '拖动时到达')
    await expect(page.getByText('拖动时到达')).toBeAttached()
  })
  await page.getByRole('switch', { name: '公告' }).click()
  await expect.poll(() => server.requests('/api/app/setting')).toHaveLength(1)

  server.spoil('/api/app/sort', { refuse: { code: 0, msg: '保存失败' } })
  await dragOnto('待办事项', '公告')
  await app.confirm('保存失败')
  expect(await names()).toEqual(['报表', '待办事项', '项目消息', '公告'])
  await app.tap('返回')
  await expect(page).toHaveURL(/#\/pages\/index$/)
  await app.reload()
  await expect(page.getByRole('region', { name: '消息' }).getByRole('button')).toHaveText([
    /设置/,
    /^报表/,
    /^待办事项/,
    /^项目消息/,
  ])
})

test('banners and tickers stand still under another page or tab', async ({ app, page, server }) => {
  await page.clock.install()
  await app.startAs(foreman)
  const home = page.getByRole('tabpanel', { name: '首页', exact: true, includeHidden: true })
  await expect(home.getByRole('button', { name: server.world.banners[0]?.title, exact: true })).toBeAttached()
  const drawn = async () => (await home.innerHTML()).replaceAll(/<time.*?<\/time>/g, '')
  async function isTurning() {
    // A turn that has begun comes to its end first.
    await page.clock.runFor(3000)
    const before = await drawn()
    await page.clock.runFor(6000)
    return (await drawn()) !== before
  }

  expect(await isTurning()).toBe(true)
  await app.row('待办事项').click()
  await app.expectPage('home/listDetail')
  expect(await isTurning()).toBe(false)
  await app.tap('返回')
  await app.expectPage('index')
  expect(await isTurning()).toBe(true)
  await app.tab('我的').click()
  expect(await isTurning()).toBe(false)
})

test('system messages read from the bottom up, and a link changes the company first', async ({
  app,
  page,
  server,
}) => {
  server.world.systemMessages = []
  for (let count = 0; count < 14; count++)
    sendSystemMessage(server.world, master.id, { title: '', content: `<b>通知${count}</b>` })
  await app.startAs(master)
  const url = [
    { title: '通讯录', url: '/pages/mine/catalog', company_name: '澄江' },
    { title: '外部', url: 'https://evil.test' },
  ]
  sendSystemMessage(server.world, master.id, { title: '', content: '最新通知', company_id: '12', url })
  await expect(app.screen.getByRole('banner')).toContainText('15')

  await app.tap('系统消息')
  await expect(page.getByText('最新通知')).toBeInViewport()
  const oldest = page.getByText('<b>通知5</b>')
  await app.button('下拉加载更多').scrollIntoViewIfNeeded()
  const place = await oldest.boundingBox()
  await app.tap('下拉加载更多')
  await expect(cards(app)).toHaveCount(15)
  expect((await oldest.boundingBox())?.y).toBeCloseTo(place?.y ?? NaN, -0.5)

  await app.tap('外部')
  await expect(app.toast).toHaveText('页面不存在')
  await app.tap('通讯录')
  await app.confirm('是否切换到【澄江】并打开通讯录操作？')
  await app.expectPage('mine/catalog')
  await app.tap('返回')
  await app.tap('返回')
  await expect(app.button('澄江市政工程有限公司')).toBeVisible()
  await expect(app.screen.getByRole('banner')).not.toContainText('15')
})

test('signed in elsewhere, the user is told and may change the password', async ({
  app,
  otherApp,
  server,
}) => {
  await app.startAs(foreman)
  await otherApp.open()
  await otherApp.fillLogin(foreman)
  await otherApp.tap('登录')
  await expect(app.dialog).toContainText('您的账号已在其他设备登录')
  await app.tap('修改密码')
  await app.expectPage('login/register')
  await expect(otherApp.row('待办事项 3')).toBeVisible()
  expect(server.world.sockets.size).toBe(1)
})

test('code 4001 signs out five seconds later', async ({ app, server }) => {
  await app.startAs(foreman)
  sendFrame(server.world, foreman.id, { cmd: 'system.error', data: { code: 4001 } })
  await expect(app.button('登录')).toBeVisible({ timeout: 10_000 })
  await expect.poll(() => server.world.sockets.size).toBe(0)
})

test.describe('a push', () => {
  const DOUBLE = { device: 'double', doubleSystem: { os: 'ios' } } as const
  const tapOf = (data: MsgRecord, method: MsgMethod = 'backlog') => ({
    payload: JSON.stringify({ method, data }).replaceAll('%', '_0x25_'),
  })
  const tapPush = (page: Page, data: MsgRecord) =>
    page.evaluate((tap) => window.deviceDouble?.tapPush(tap), tapOf(data))

  async function pass(app: App, reason: string) {
    await expect(app.screen).toContainText(reason)
    await decide(app, '通过')
    await expect(app.screen).not.toContainText(reason)
  }

  test('that starts the app opens its page above the main page', async ({ app, server }) => {
    const record = announce(server, '停水通知', '100%')
    await app.useSettings({ ...DOUBLE, doubleAnswers: { startingPush: tapOf(record, 'notice') } })
    await app.storeSession(foreman)
    await app.open()
    await expect(app.row('1人已读')).toBeVisible()
    await app.tap('返回')
    await expect(app.row(/^公告 1/)).toBeVisible()
    await expect.poll(() => record.is_read).toBe(1)
  })

  test('waits during the start and while signed out; two after the start report each for its own', async ({
    app,
    page,
    server,
  }) => {
    const [during, first, second, later] = [
      submit(server, '开工用料'),
      submit(server, '底板用料'),
      submit(server, '梁板用料'),
      submit(server, '屋面用料'),
    ]
    let letStart: (value?: unknown) => void = () => undefined
    server.spoil('/api/app/index', { delay: new Promise((resolve) => (letStart = resolve)) })
    await app.useSettings(DOUBLE)
    await app.storeSession(foreman)
    await app.open()
    await expect.poll(() => server.requests('/api/app/index')).toHaveLength(1)
    await tapPush(page, during)
    await app.expectPage('index')
    letStart()
    await pass(app, '开工用料')

    await tapPush(page, first)
    await tapPush(page, second)
    await pass(app, '梁板用料')
    await pass(app, '底板用料')

    await app.tab('我的').click()
    for (const name of ['设置', '退出登录', '确认']) await app.tap(name)
    await app.expectPage('login/index')
    await tapPush(page, later)
    await app.fillLogin(foreman)
    await app.tap('登录')
    await pass(app, '屋面用料')
    const handled = [during, second, first, later]
    await expect
      .poll(() => server.requests('/ms/msg/status').map(({ fields }) => (fields as MsgRecord).msg_id))
      .toEqual(handled.map(({ msg_id }) => msg_id))
    expect(handled.map(({ is_read }) => is_read)).toEqual([1, 1, 1, 1])
    expect(await page.evaluate(() => localStorage.getItem('pushLink'))).toBeNull()
  })

  test('for somebody who has signed out opens for no colleague who signs in next', async ({
    app,
    page,
    server,
  }) => {
    await app.useSettings(DOUBLE)
    await app.startAs(foreman)
    await app.tab('我的').click()
    for (const name of ['设置', '退出登录', '确认']) await app.tap(name)
    await app.expectPage('login/index')
    await tapPush(page, submit(server, '开工用料'))
    await app.fillLogin(master)
    await app.tap('登录')
    await expect(app.button('青岭建设工程有限公司')).toBeVisible()
    await expect.poll(() => page.evaluate(() => localStorage.getItem('pushLink'))).toBeNull()
    await app.expectPage('index')
  })
})

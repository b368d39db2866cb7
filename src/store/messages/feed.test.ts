import { expect, test, vi } from 'vitest'
import { DAY, MINUTE, SECOND } from '@/lib'
import type { UserRecord } from '@/server'
import { openPaths, storage } from '@/shell'
import { settle, startApp } from '@/testing'
import { finishSignIn, useMessageFeed, useMessageStore, useMineStore, useSessionStore } from '..'

class PlayedSocket {
  static readonly OPEN = 1
  static all: PlayedSocket[] = []
  readonly protocol: string
  readonly sent: string[] = []
  readyState = 0
  onopen?: (() => void) | null
  onclose?: (() => void) | null
  onmessage?: ((event: { data: string }) => void) | null

  constructor(_url: string, protocol: string) {
    this.protocol = protocol
    PlayedSocket.all.push(this)
  }
  send = (text: string) => this.sent.push(text)
  close = () => (this.readyState = 3)

  open() {
    this.readyState = 1
    this.onopen?.()
    return settle()
  }
  say(frame: object | string) {
    this.onmessage?.({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) })
    return settle()
  }
}

const notice = (send_time: number, company_id = '11') => ({
  log_id: `n${send_time}`,
  send_time,
  is_read: 0,
  company_id,
})
const frameOf = (data: object, method = 'notice') => ({ cmd: 'system.event', method, data })
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * SECOND)

function enter(companyId: string) {
  useMineStore().setUserInfo({ user: { id: '7' } as UserRecord, company: { id: companyId } })
}

async function signIn(token: string, companyId = '11') {
  await finishSignIn({ token, expires: DAY, user_info: { id: '7' } }, { opensMainPage: false })
  enter(companyId)
  useMessageFeed().socketHandle()
}

async function start(companyId?: string) {
  PlayedSocket.all = []
  vi.stubGlobal('WebSocket', PlayedSocket)
  const app = await startApp()
  await signIn('T1', companyId)
  const socket = () => PlayedSocket.all.at(-1) ?? expect.unreachable()
  await socket().open()
  return {
    ...app,
    socket,
    messages: useMessageStore(),
    askedFrom: () => Number(new URL(app.last().url).searchParams.get('send_time')),
    answer: (data: object) => app.last().answer({ code: 1, data }),
    async reconnect() {
      socket().onclose?.()
      await wait(20)
      await socket().open()
    },
  }
}

test('a batch reaches back to the last one, whatever the socket has brought, and is silently retried', async () => {
  const app = await start()
  const at = (minute: number) => notice(minute * MINUTE)
  await app.answer({ notice: [at(11)] })
  await app.socket().say(frameOf(at(14)))
  await app.reconnect()
  expect([app.askedFrom(), app.hasMask()]).toEqual([10 * MINUTE, false])

  await app.last().fail()
  await wait(20)
  // Three batches, and a look at what is still unread.
  expect([app.sent.length, app.askedFrom(), app.dialogs()]).toEqual([4, 10 * MINUTE, []])
  await app.answer({ notice: [at(14), at(13), at(12)] })
  expect(app.messages.unreadMsgData.notice.map(({ send_time }) => send_time / MINUTE)).toEqual([
    14, 13, 12, 11,
  ])
})

test('a socket that opens while a batch is under way does not ask for the same messages again', async () => {
  const app = await start()
  await app.reconnect()
  expect(app.sent).toHaveLength(1)
  await app.answer({ notice: [notice(11 * MINUTE)] })
  expect(app.askedFrom()).toBe(10 * MINUTE)
})

test('a socket that is silent over two PINGs is lost, and is reopened when the network comes back', async () => {
  const app = await start()
  const first = app.socket()
  await wait(20)
  await first.say('PONG')
  await wait(59)
  expect([first.protocol, first.sent.length, first.readyState]).toEqual(['T1', 3, 1])
  await wait(1)
  expect(first.readyState).toBe(3)
  window.dispatchEvent(new Event('online'))
  await first.say(frameOf(notice(100)))
  expect([PlayedSocket.all.length, app.messages.msgData.notice]).toEqual([2, []])
})

test('where no socket opens any more, a batch is fetched every minute, and soon after a return', async () => {
  const app = await start()
  await app.answer({})
  app.socket().onclose?.()
  const counts: number[] = []
  for (const seconds of [60, 60, 3]) {
    if (seconds === 3) document.dispatchEvent(new Event('visibilitychange'))
    await wait(seconds)
    counts.push(app.sent.filter(({ url }) => url.includes('/msg/lists')).length)
    await app.answer({})
  }
  expect(counts).toEqual([2, 3, 4])
})

test('a phone that wakes up gets the messages of the night at once, though the old socket seems to be open', async () => {
  const app = await start()
  await app.answer({})
  document.dispatchEvent(new Event('visibilitychange'))
  expect(PlayedSocket.all.map(({ readyState }) => readyState)).toEqual([3, 0])
  await app.socket().open()
  await app.answer({ notice: [notice(100)] })
  expect(app.messages.msgData.notice).toEqual([notice(100)])
})

test("another company's answers and frames enter nothing, and the cache is written before the company changes", async () => {
  const app = await start()
  const forOld = app.last()
  await app.socket().say(frameOf(notice(100)))
  await app.socket().say(frameOf(notice(101, '12')))
  enter('12')
  useMessageFeed().socketHandle()
  await app.socket().open()
  await forOld.answer({ code: 1, data: { notice: [notice(90)] } })
  await app.socket().say(frameOf(notice(102)))
  await app.socket().say(frameOf({ company_id: '11' }, 'system'))
  expect([app.messages.msgData.notice, app.messages.systemMsg.length]).toEqual([[], 1])
  expect(app.sent.map(({ url }) => url)).toContainEqual(expect.stringContaining('cid=12'))
  expect(storage.get('kwClass11')?.msgData.notice).toEqual([notice(100)])
})

test('a burst is written once, and at once when the app is hidden or a message is marked', async () => {
  const app = await start()
  const write = vi.spyOn(storage, 'set')
  for (let time = 1; time <= 50; time++) await app.socket().say(frameOf(notice(time)))
  document.dispatchEvent(new Event('visibilitychange'))
  expect(storage.get('kwClass11')?.msgData.notice).toHaveLength(50)
  await wait(5)
  expect(write).toHaveBeenCalledTimes(1)

  app.messages.setMsgReadData('notice', notice(50))
  expect(storage.get('kwClass11')?.msgData.notice[0]).toMatchObject({ log_id: 'n50', is_read: 1 })
})

test('an admission that came while the socket was closed is found, though the first look fails', async () => {
  const app = await start('')
  await app.answer({ unreadNum: 1 })
  expect(app.last().url).toContain('/api/user/info')
  await app.last().fail()
  await wait(20)
  // Meanwhile, the user has read the message that says so.
  await app.answer({ unreadNum: 0 })
  await app.answer({ user: { id: '7' }, company: { id: '11' } })
  expect([useMineStore().user_info.company.id, app.dialogs()]).toEqual(['11', []])
})

test('a batch from before the system messages were read does not bring their badge back', async () => {
  const app = await start()
  const batch = app.last()
  void app.messages.clearSystemLengthFn()
  await app.answer({})
  await batch.answer({ code: 1, data: { unreadNum: 3 } })
  expect(app.messages.systemMsg.length).toBe(0)
})

test('the sign-out after code 4001 and the reconnect die with their session', async () => {
  const app = await start()
  await app.socket().say({ cmd: 'system.error', data: { code: 4001 } })
  app.socket().onclose?.()
  useSessionStore().signOut()
  await wait(2)
  await signIn('T2')
  await wait(30)
  expect([useSessionStore().token, PlayedSocket.all.map(({ protocol }) => protocol)]).toEqual([
    'T2',
    ['T1', 'T2'],
  ])
})

const offline = frameOf({ type: 'be_offline', title: '下线', content: '在别处登录' }, 'system')

test('a sign-in elsewhere ends the session, and a dialog over the login page says so', async () => {
  const app = await start()
  await app.socket().say(offline)
  await wait(1)
  window.dispatchEvent(new Event('online'))
  await wait(45)
  expect([app.dialogs(), PlayedSocket.all.length]).toEqual([['下线在别处登录重新登录修改密码'], 1])
  await app.tap('重新登录')
  expect(openPaths()).toEqual(['pages/login/index'])
})

test.each(['before', 'after'])(
  'a sign-in from another tab of this browser is none elsewhere, if the alarm comes %s the new token',
  async (order) => {
    const app = await start()
    const first = app.socket()
    if (order === 'before') await first.say(offline)
    storage.set('token', { token: 'T2', expires: DAY, newDate: Date.now() + DAY, user: '7' })
    window.dispatchEvent(new Event('storage'))
    await settle()
    if (order === 'after') await first.say(offline)
    await wait(1)
    expect([app.dialogs(), PlayedSocket.all.map(({ protocol }) => protocol)]).toEqual([[], ['T1', 'T2']])
  },
)

import { expect, test, vi } from 'vitest'
import { computed } from 'vue'
import { DAY, HOUR, MINUTE, SECOND } from '@/lib'
import { apiRequest, requestFn } from '@/server'
import { openPaths, storage } from '@/shell'
import { settle, startApp } from '@/testing'
import { finishSignIn, useAppStore, useMineStore, useSessionStore } from '.'

const SIGNED_IN = { token: 'T1', expires: HOUR, user_info: { id: '1' } }

/** What another tab stores. */
function storeElsewhere(token: string, user: string) {
  storage.set('token', { token, expires: HOUR, newDate: Date.now() + HOUR, user })
  window.dispatchEvent(new Event('storage'))
}

test('a token of 30 days is renewed once, a minute before its end, and the caches stay', async () => {
  const app = await startApp()
  await finishSignIn({ ...SIGNED_IN, expires: 30 * DAY })
  localStorage.setItem('kwClass11', '{}')
  vi.advanceTimersByTime(30 * DAY - MINUTE - 1)
  expect(app.sent).toEqual([])
  vi.advanceTimersByTime(10 * SECOND)
  expect(app.last()).toMatchObject({
    url: 'https://other.test/v1/api/token/update',
    token: 'T1',
    body: { token: 'T1' },
  })

  await app.last().answer({ code: 1, data: { token: 'T2', expires: HOUR, user_info: { id: '1' } } })
  expect(storage.get('token')).toEqual({ token: 'T2', expires: HOUR, newDate: Date.now() + HOUR, user: '1' })
  expect(localStorage.getItem('kwClass11')).toBe('{}')
  vi.advanceTimersByTime(HOUR - MINUTE - 1)
  expect(app.sent).toHaveLength(1)
})

test('a tab follows the others: to a newer token, out with its user, and out when somebody else signs in', async () => {
  await startApp()
  const session = useSessionStore()
  await finishSignIn(SIGNED_IN, { opensMainPage: false })
  storeElsewhere('T2', '1')
  expect([session.token, openPaths()]).toEqual(['T2', ['pages/index']])

  storage.remove('token')
  window.dispatchEvent(new Event('storage'))
  expect([session.token, openPaths()]).toEqual(['', ['pages/login/index']])

  await finishSignIn(SIGNED_IN, { opensMainPage: false })
  expect(session.token).toBe('T1')
  storeElsewhere('other', '2')
  expect([session.token, storage.get('token')?.token]).toEqual(['', 'other'])
})

test('an answer to a sign-in that names nobody is followed by the question who that is', async () => {
  const app = await startApp()
  const signingIn = finishSignIn({ token: 'T1', expires: HOUR }, { opensMainPage: false })
  expect([app.last().url, app.last().token]).toEqual(['https://other.test/v1/api/user/info', 'T1'])
  await app.last().answer({ code: 1, data: { user: { id: '1', phone: '138' } } })
  await signingIn
  expect([storage.get('token')?.user, storage.get('user_info')?.phone]).toEqual(['1', '138'])
})

test('a renewal that is lost is tried again, and one that is refused leaves room for the newer token of another tab', async () => {
  const app = await startApp()
  const session = useSessionStore()
  await finishSignIn(SIGNED_IN)
  await vi.advanceTimersByTimeAsync(HOUR - MINUTE)
  await app.last().fail()
  await vi.advanceTimersByTimeAsync(10 * SECOND)
  expect([app.sent.length, app.dialogs()]).toEqual([2, []])
  await app.last().answer({ code: 2001 })
  await vi.advanceTimersByTimeAsync(5 * SECOND)
  storeElsewhere('T2', '1')
  expect([session.token, session.hasExpired]).toEqual(['T2', false])
})

test("only the callback layer's successes put the renewal off", async () => {
  const app = await startApp()
  await finishSignIn(SIGNED_IN)
  for (const layer of [requestFn, apiRequest]) {
    vi.advanceTimersByTime(10 * MINUTE)
    void layer({ url: '/api/a', token: 'T1' })
    await app.last().answer({ code: 1 })
  }
  expect(storage.get('token')?.newDate).toBe(Date.now() + 50 * MINUTE)
})

test.each([
  // stored, token afterwards, renewals within ten seconds
  [(now: number) => ({ token: 'T', expires: HOUR, newDate: now + HOUR }), 'T', 0],
  [(now: number) => ({ token: 'T', expires: HOUR, newDate: now + 30_000 }), 'T', 1],
  [(now: number) => ({ token: 'T', expires: HOUR, newDate: now }), '', 0],
  [() => ({ token: 'T', expires: HOUR }), 'T', 0],
  [() => ({ token: 'T' }), '', 0],
  [() => 'nonsense', '', 0],
])('restoring stored record %#', async (stored, token, renewals) => {
  const app = await startApp()
  localStorage.setItem('token', JSON.stringify(stored(Date.now())))
  // Earlier releases did not store the user together with the token.
  storage.set('user_info', { id: '1' })
  useSessionStore().restore()
  vi.advanceTimersByTime(10 * SECOND)
  expect([useSessionStore().token, storage.get('token')?.token ?? '', app.sent.length]).toEqual([
    token,
    token,
    renewals,
  ])
})

test('a new sign-in keeps nothing of the last account', async () => {
  const app = await startApp()
  const mine = useMineStore()
  const appStore = useAppStore()
  await finishSignIn(SIGNED_IN)
  void mine.userInfoAjax()
  await app.last().answer({ code: 1, data: { user: { id: '1' }, company: { id: '11' } } })
  appStore.editTabBarActiveIndex(3)
  storage.set('project_sn', { title: '一标段', sn: 'P1' })
  localStorage.setItem('kwClass11', '{}')
  localStorage.setItem('kwClass12', '{}')
  localStorage.setItem('11flowStorge', '{}')

  await finishSignIn({ ...SIGNED_IN, user_info: { id: '2' } })
  await settle()
  expect([mine.user_info.user.id, mine.user_info.company.id, appStore.tabBarActiveIndex]).toEqual(['', '', 0])
  expect([storage.get('project_sn'), storage.get('companyInfo')]).toEqual([{ title: '', sn: '' }, {}])
  expect(Object.keys(localStorage).filter((key) => /^kwClass|flowStorge$/.test(key))).toEqual([])
})

test('relative times are drawn anew each minute', async () => {
  await startApp()
  const appStore = useAppStore()
  appStore.setMsgTimingFn()
  const drawn = computed(appStore.getNow)
  expect(drawn.value).toBe(Date.now())
  vi.advanceTimersByTime(MINUTE)
  expect(drawn.value).toBe(Date.now())
})

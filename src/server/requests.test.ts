import { describe, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { HOUR, MINUTE, SECOND } from '@/lib'
import { back, definePages, onOutdated, openPaths, pressBack, push, relaunch, usePage } from '@/shell'
import { useSessionStore } from '@/store'
import { settle, startApp } from '@/testing'
import {
  apiRequest,
  budgetBondApi,
  commonApi,
  companyApplicationApi,
  isLost,
  isRefusal,
  mineApi,
  projectInvoiceApi,
  reportRequests,
  requestFn,
} from '.'
import type { RequestFailure } from '.'

const OK = { code: 1, msg: '保存成功' }
const LOST = '错误网络连接失败，请检查网络后重试'

async function startSignedIn() {
  const app = await startApp()
  const session = useSessionStore()
  session.begin({ token: 'T1', expires: HOUR }, '1')
  return { ...app, session }
}

const failureOf = (request: Promise<unknown>) =>
  request.then(
    () => undefined,
    (failure: unknown) => failure as RequestFailure,
  )

describe('where a request goes, and whether the token goes with it', () => {
  const api = (url: string, more = {}) => apiRequest({ url, ...more })
  const fn = (url: string, more = {}) => requestFn({ url, token: 'T1', ...more })
  const full = { full_url: true }

  test.each([
    [
      () => projectInvoiceApi.api_getInvoiceData({ project_sn: 'A' }),
      'https://api.test/api/invoice/index?project_sn=A',
      'T1',
    ],
    [() => mineApi.api_invoice_index(), 'https://other.test/v1/api/invoice/index', 'T1'],
    [() => api('/oss/file/save'), 'https://oss.test/oss/file/save', 'T1'],
    [() => api('/application/a'), 'https://application.test/application/a', 'T1'],
    [() => api('/custom/a'), 'https://api.test/custom/a', 'T1'],
    [() => api('/admin/a'), 'https://api.test/admin/a', 'T1'],
    [() => api('/ms/a', { header: { token: 'own' } }), 'https://ms.test/ms/a', 'own'],
    [() => fn('/api/a'), 'https://other.test/v1/api/a', 'T1'],
    [() => fn('/api/a', { typeRequest: 'flow' }), 'https://api.test/api/a', 'T1'],
    [() => fn('/oss/a'), 'https://api.test/oss/a', 'T1'],
    [() => fn('/application/a', { token: undefined }), 'https://api.test/application/a', ''],
    [() => fn('https://ms.test/a'), 'https://ms.test/a', 'T1'],
    [() => fn('/custom/a'), '/custom/a', null],
    [() => fn('https://api.test.evil.test/a'), 'https://api.test.evil.test/a', null],
    [() => api('https://api.test@evil.test/a', full), 'https://api.test@evil.test/a', null],
    [() => api('https://other.test/v1/../a', full), 'https://other.test/v1/../a', null],
    [() => api('https://other.test/v10', full), 'https://other.test/v10', null],
  ])('case %#', async (send, url, token) => {
    const app = await startSignedIn()
    void send()
    expect(app.last()).toMatchObject({ url, token })
  })
})

test('a GET writes lists and records as JSON, keeps empty texts and drops what is absent', async () => {
  const app = await startSignedIn()
  const data = { ids: [1], search: { a: '&' }, type: '', page: 2, gone: undefined }
  void apiRequest({ url: '/api/a', method: 'GET', data })
  const query = Object.fromEntries(new URL(app.last().url).searchParams)
  expect(query).toEqual({ ids: '[1]', search: '{"a":"&"}', type: '', page: '2' })
})

const [MEMBER, ENTERED] = ['/api/user/detail', '/application/lk/detail']

test.each([
  ['a list', '/api/dict/problem', null, []],
  ['a list that is left out', '/api/companyApplication/getApp', {}, { table_field: [] }],
  ['a record without fields', '/api/companyApplication/getApp', [], { table_field: [] }],
  ['a list with a gap', '/api/depart/lists', { 1: { id: 5 } }, [{ id: '5' }]],
  [
    'ids, counts and flags',
    '/api/depart/lists',
    [{ id: 5, parent_id: 0, user_num: '3' }],
    [{ id: '5', parent_id: '', user_num: 3 }],
  ],
  ['what is empty', MEMBER, { username: null, phone: null, job: null }, { username: '' }],
  [
    'a tree',
    '/api/memCompany/getMem',
    [{ id: 1, child: [{ id: 2, child: null }] }],
    [{ id: '1', child: [{ id: '2' }] }],
  ],
  [
    'a list or a record',
    '/api/runFlow/flow',
    [{ mem: [{ user_id: 7 }] }, { mem: { 0: { user_id: 7 } } }],
    [{ mem: [{ user_id: '7' }] }, { mem: { 0: { user_id: '7' } } }],
  ],
  ['what people have entered', ENTERED, { data: { sum: null, day: 5 } }, { data: { sum: null, day: 5 } }],
  ['what has no type', '/api/a', { id: 5, list: null }, { id: 5, list: null }],
])('%s: where %s answers %j, the app reads %j', async (_, url, data, read) => {
  const app = await startSignedIn()
  const answer = apiRequest({ url })
  await app.last().answer({ ...OK, data })
  expect((await answer).data).toEqual(read)
})

test("a caller's options win", async () => {
  const app = await startSignedIn()
  void failureOf(commonApi.api_file_del({ id: '1' }, { loading: false, noErrTip: true }))
  await app.sent[0]?.answer({ code: 0, msg: '不存在' })
  expect([app.hasMask(), app.dialogs()]).toEqual([false, []])
  void budgetBondApi.api_code_dict({})
  await settle()
  expect(app.hasMask()).toBe(true)
})

test.each([
  // layer, answer, dialog, dialog with noErrTip
  [apiRequest, { code: '1', msg: '金额有误' }, '金额有误确认', undefined],
  [apiRequest, undefined, `${LOST}取消确认`, undefined],
  [apiRequest, '<html>', '错误请求响应错误！取消确认', undefined],
  [requestFn, { code: 0, msg: '金额有误' }, '错误金额有误确认', undefined],
  [requestFn, undefined, `${LOST}确认`, `${LOST}确认`],
  [requestFn, 'null', '错误响应错误确认', '错误响应错误确认'],
])('failure %#: %2$j', async (layer, answer, dialog, quietDialog) => {
  const app = await startSignedIn()
  for (const [noErrTip, expected] of [[true, quietDialog] as const, [false, dialog] as const]) {
    const failure = failureOf(layer({ url: '/api/a', noErrTip }))
    await (answer ? app.last().answer(answer) : app.last().fail())
    expect(app.dialogs()[0]).toBe(expected)
    expect((await failure)?.isHandled).toBe(expected !== undefined)
    back()
    await settle()
  }
})

test('requests that fail together show one dialog, and a later failure shows it again', async () => {
  const app = await startSignedIn()
  for (let round = 0; round < 2; round++) {
    void failureOf(apiRequest({ url: '/api/a' }))
    void failureOf(apiRequest({ url: '/api/b' }))
    for (const request of app.sent.splice(0)) await request.fail()
    expect(app.dialogs()).toHaveLength(1)
    await app.tap('确认')
    expect(app.dialogs()).toEqual([])
  }
})

test('a request gives up after a minute, one with a photo later, and a report and the upload of a picture after ten', async () => {
  await startSignedIn()
  const [first, second, photo, report, upload] = [vi.fn(), vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  void failureOf(apiRequest({ url: '/api/a', errorFn: first }))
  void failureOf(apiRequest({ url: '/api/a', data: { photo: 'a'.repeat(1_000_000) }, errorFn: photo }))
  void requestFn({ url: '/api/a', errorFn: second })
  void reportRequests.fetchReport({ id: '1' }, { errorFn: report })
  void requestFn({
    url: '/api/a',
    isFile: true,
    data: { filePath: new Blob(), name: 'file' },
    errorFn: upload,
  })
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect([first, second, photo, report, upload].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 0, 0, 0])
  await vi.advanceTimersByTimeAsync(9 * MINUTE)
  expect([photo, report, upload].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1])
})

test('what a locked phone has lost is asked again once the app is back, and nobody reads of the loss', async () => {
  const app = await startSignedIn()
  const isHidden = vi.spyOn(document, 'hidden', 'get')
  const turn = (hidden: boolean) => {
    isHidden.mockReturnValue(hidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  const ask = () => apiRequest({ url: '/api/a', loading: true })
  const [failing, silent] = [ask(), ask()]
  const sent = () => app.sent.filter(({ url }) => url.endsWith('/api/a'))
  turn(true)
  turn(false)
  expect(sent()).toHaveLength(2) // A short look at another app.
  turn(true)
  await sent()[0]?.fail()
  await vi.advanceTimersByTimeAsync(11 * SECOND)
  turn(false)
  for (const request of sent().slice(2)) await request.answer(OK)
  await expect(Promise.all([failing, silent])).resolves.toMatchObject([OK, OK])
  expect([app.hasMask(), app.dialogs()]).toEqual([false, []])
})

describe('the mask', () => {
  test('stays for the requests that showed it, and each completes by itself', async () => {
    const app = await startSignedIn()
    const completeFn = vi.fn()
    void apiRequest({ url: '/api/a', loading: true, completeFn })
    void requestFn({ url: '/api/b', showLoading: true, completeFn })
    void apiRequest({ url: '/api/c', completeFn })
    await app.sent[1]?.answer(OK)
    expect([app.hasMask(), completeFn.mock.calls.length]).toEqual([true, 1])
    await app.sent[0]?.answer(OK)
    expect([app.hasMask(), completeFn.mock.calls.length]).toEqual([false, 2])
  })

  test('is handed on by nohideLoading after a success, and never after a failure', async () => {
    const app = await startSignedIn()
    void apiRequest({ url: '/api/switch', loading: true, nohideLoading: true })
    await app.last().answer(OK)
    expect(app.hasMask()).toBe(true)

    void failureOf(apiRequest({ url: '/api/info', nohideLoading: true, noErrTip: true }))
    void apiRequest({ url: '/api/unrelated' })
    await app.last().answer(OK)
    expect(app.hasMask()).toBe(true)
    await app.sent[1]?.fail()
    expect(app.hasMask()).toBe(false)
  })

  test('is cleared by a relaunch', async () => {
    const app = await startSignedIn()
    void apiRequest({ url: '/api/a', loading: true })
    relaunch('pages/index')
    await settle()
    expect(app.hasMask()).toBe(false)
  })
})

test('a success callback that throws is reported, and the toast and the slide still happen', async () => {
  const app = await startSignedIn()
  const successFn = () => {
    throw new Error('broken page')
  }
  void requestFn({ url: '/api/a', token: 'T1', showLoading: true, successTip: true, successFn })
  await vi.advanceTimersByTimeAsync(5000)
  await app.last().answer(OK)
  expect([app.reported.length, app.toast()]).toEqual([1, '保存成功'])
  expect(localStorage.getItem('token')).toContain(String(Date.now() + 3_600_000))
})

describe('code 2001', () => {
  test.each([apiRequest, requestFn])('ends the session once (layer %#)', async (layer) => {
    const app = await startSignedIn()
    const failures = [1, 2].map(() => failureOf(layer({ url: '/api/a', token: 'T1', noErrTip: true })))
    await app.sent[0]?.answer({ code: 2001 })
    await vi.advanceTimersByTimeAsync(SECOND)
    expect([openPaths(), localStorage.getItem('token')]).toEqual([['pages/login/index'], null])

    push('pages/index')
    await app.sent[1]?.answer({ code: 2001 })
    expect(openPaths()).toHaveLength(2)
    expect(await Promise.all(failures)).toMatchObject([{ isHandled: true }, { isHandled: true }])
    await vi.advanceTimersByTimeAsync(HOUR)
    expect(app.sent).toHaveLength(2)
  })

  test('for a token that was renewed meanwhile repeats the request once, with the new one', async () => {
    const app = await startSignedIn()
    const answer = apiRequest({ url: '/api/a', data: { id: 1 } })
    app.session.token = 'T2'
    await app.last().answer({ code: 2001 })
    expect(app.sent).toMatchObject([{ token: 'T1' }, { token: 'T2', body: { id: 1 } }])
    await app.last().answer(OK)
    await expect(answer).resolves.toMatchObject(OK)
  })
})

test('a request that is refused while the token is renewed is sent again with the new one', async () => {
  const app = await startSignedIn()
  vi.advanceTimersByTime(HOUR - MINUTE)
  const renewal = app.last()
  void apiRequest({ url: '/api/a' })
  await app.last().answer({ code: 2001 })
  expect(app.sent).toMatchObject([{ url: 'https://other.test/v1/api/token/update' }, { token: 'T1' }])
  await renewal.answer({ code: 1, data: { token: 'T2', expires: HOUR } })
  await vi.advanceTimersByTimeAsync(SECOND)
  expect(app.last()).toMatchObject({ url: 'https://api.test/api/a', token: 'T2' })
})

describe('a write', () => {
  const look = async () => (await apiRequest({ url: '/api/look', loading: true })).data
  const save = () =>
    companyApplicationApi.api_dict_add({ dict_type: '', dict_label: '' }, { hasArrived: look })
  const remove = () => mineApi.api_depart_del({ depart_id: '1' })
  /** Cuts the line until the app gives up. */
  async function loseAll(app: Awaited<ReturnType<typeof startApp>>) {
    for (let tries = 0; tries < 4; tries++) {
      await app.last().fail()
      await vi.advanceTimersByTimeAsync(5 * SECOND)
    }
  }
  const PERHAPS_DONE = '错误网络连接失败，但可能已提交成功，请核对后再重试取消确认'

  test.each<[string, (boolean | 'lost')[], string[]]>([
    ['has arrived by the third look ends as if it had been answered', ['lost', false, true], []],
    ['is not there may still arrive', [false, false, false], [PERHAPS_DONE]],
    ['cannot be looked for gives the form back after ten seconds', ['lost', 'lost', 'lost'], [PERHAPS_DONE]],
  ])('whose answer is lost, and which %s', async (_, looks, dialogs) => {
    const app = await startSignedIn()
    const failure = failureOf(save())
    await app.last().fail()
    for (const data of looks) {
      expect([app.dialogs(), app.last().url]).toEqual([[], 'https://api.test/api/look'])
      await (data === 'lost' ? app.last().fail() : app.last().answer({ code: 1, data }))
      await vi.advanceTimersByTimeAsync(3000)
    }
    await vi.advanceTimersByTimeAsync(1000)
    expect([app.dialogs(), app.hasMask(), await failure]).toMatchObject([
      dialogs,
      false,
      dialogs.length > 0 ? { isHandled: true } : undefined,
    ])
  })

  test('whose answer never comes is looked for, too', async () => {
    const app = await startSignedIn()
    const saving = save()
    await vi.advanceTimersByTimeAsync(21_000)
    await app.last().answer({ code: 1, data: true })
    await expect(saving).resolves.toMatchObject({ code: 1 })
  })

  test.each([0, 1])('whose answer %i comes late ends as if it had come in time', async (index) => {
    const app = await startSignedIn()
    const saving = save()
    await vi.advanceTimersByTimeAsync(50_000)
    await app.sent[index]?.answer({ code: 1, data: true })
    await expect(saving).resolves.toMatchObject({ code: 1 })
  })

  test.each([
    [OK, []],
    // The first try may have worked, so the user reads that beside the reason.
    [{ code: 0, msg: '该部门已删除' }, [PERHAPS_DONE.replace('重试', '重试。该部门已删除')]],
  ])(
    'whose second arrival does no harm goes out again until an answer comes: %j',
    async (answer, dialogs) => {
      const app = await startSignedIn()
      const failure = failureOf(remove())
      for (const pause of [1000, 2000, 4000]) {
        await app.last().fail()
        await vi.advanceTimersByTimeAsync(pause)
      }
      expect(app.sent).toHaveLength(4)
      await app.last().answer(answer)
      expect(app.dialogs()).toEqual(dialogs)
      expect(isRefusal(await failure)).toBe(false)
    },
  )

  test('whose answer is only late is sent again once, and what a slow server says to that does not count', async () => {
    const app = await startSignedIn()
    const removal = remove()
    await vi.advanceTimersByTimeAsync(21 * SECOND)
    await app.last().answer({ code: 0, msg: '该部门已删除' })
    await vi.advanceTimersByTimeAsync(9 * SECOND)
    expect(app.sent).toHaveLength(2)
    await app.sent[0]?.answer(OK)
    await expect(removal).resolves.toMatchObject(OK)
  })

  test('is asked for after the phone has slept, but never sent again over what others have changed', async () => {
    const app = await startSignedIn()
    for (const send of [save, remove]) {
      const failure = failureOf(send())
      vi.setSystemTime(Date.now() + HOUR)
      await app.last().fail()
      if (send === save) await app.last().answer({ code: 1, data: true })
      else expect([app.sent.length, app.dialogs()]).toEqual([3, [PERHAPS_DONE]])
      expect(isLost(await failure)).toBe(send === remove)
    }
  })

  test('is neither sent again nor asked for once the user has signed out', async () => {
    const app = await startSignedIn()
    const failures = [save, remove].map((send) => failureOf(send()))
    app.session.signOut()
    for (const request of [...app.sent]) await request.fail()
    await vi.advanceTimersByTimeAsync(MINUTE)
    expect([app.sent.length, app.dialogs(), app.hasMask()]).toEqual([2, [], false])
    expect(await Promise.all(failures)).toMatchObject([{ isHandled: true }, { isHandled: true }])
  })

  test('whose token was renewed before it was sent again goes out with the new one', async () => {
    const app = await startSignedIn()
    const removal = remove()
    app.session.token = 'T2'
    await app.last().fail()
    await app.last().answer({ code: 2001 })
    await app.last().answer(OK)
    expect(app.sent.map(({ token }) => token)).toEqual(['T1', 'T1', 'T2'])
    await expect(removal).resolves.toMatchObject(OK)
  })

  test('that was sent without a network has not arrived', async () => {
    const app = await startSignedIn()
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    void failureOf(save())
    await app.last().fail()
    expect(app.dialogs()).toEqual([`${LOST}取消确认`])
  })

  test('holds the first Back until it is answered', async () => {
    const app = await startSignedIn()
    push('pages/login/index')
    await settle()
    void save()
    expect([pressBack('key'), openPaths().length, app.sent.length]).toEqual([true, 2, 1])
    await settle()
    expect(app.toast()).toContain('正在处理')
    await app.last().answer({ code: 1 })

    void save()
    for (const pages of [2, 1]) {
      pressBack('arrow')
      expect(openPaths()).toHaveLength(pages)
    }
  })

  test('that is late says so, lets Back leave, and still tells of its loss', async () => {
    const app = await startSignedIn()
    push('pages/login/index')
    await settle()
    void remove()
    await vi.advanceTimersByTimeAsync(19_999)
    expect(app.toast()).toBe('')
    await vi.advanceTimersByTimeAsync(1)
    expect(app.toast()).toContain('服务器响应较慢')
    await app.last().answer({ code: 1 })
    expect(app.toast()).toBe('')

    void failureOf(remove())
    await vi.advanceTimersByTimeAsync(20_000)
    pressBack('arrow')
    await settle()
    expect(openPaths()).toHaveLength(1)
    expect(app.toast()).toBe('')
    for (const request of [...app.sent]) await request.fail()
    await loseAll(app)
    expect(app.dialogs()).toHaveLength(1)
  })

  test('makes pages ask again once its failure has been read, and while and after it runs without its page', async () => {
    const refresh = vi.fn(() => void apiRequest({ url: '/api/list', loading: true }))
    const app = await startApp(() => onOutdated(refresh))
    const expectAsked = async (times: number) => {
      await settle()
      expect([refresh.mock.calls.length, app.hasMask()]).toEqual([times, false])
      refresh.mockClear()
    }

    void remove()
    await app.last().answer(OK)
    await expectAsked(0)
    for (const fail of [() => app.last().answer({ code: 0, msg: '已回复' }), () => loseAll(app)]) {
      void failureOf(remove())
      await fail()
      await expectAsked(0)
      await app.tap('确认')
      await expectAsked(1)
    }

    push('pages/login/index')
    await settle()
    void remove()
    const sent = app.last()
    for (let press = 0; press < 2; press++) pressBack('arrow')
    await expectAsked(1)
    await sent.answer(OK)
    await expectAsked(1)
  })
})

test.each([{ code: 2001 }, { code: 0, msg: '有误' }, OK])(
  'the answer %j to an earlier session is dropped',
  async (answer) => {
    const app = await startSignedIn()
    const failure = failureOf(apiRequest({ url: '/api/a', restoast: true }))
    app.session.begin({ token: 'other', expires: HOUR }, '2')
    await app.last().answer(answer)
    expect([app.session.token, app.dialogs(), app.toast()]).toEqual(['other', [], ''])
    expect((await failure)?.isHandled).toBe(true)
  },
)

test.each([
  [apiRequest, 'pages/login/register'],
  [requestFn, 'pages/mine/settingPhone'],
] as const)("code 2002 opens the layer's binding page (%#)", async (layer, path) => {
  const app = await startSignedIn()
  let input: unknown
  const page = defineComponent(() => {
    input = usePage(path)
    return () => null
  })
  definePages({ [path]: { settings: {}, component: page } })
  const three = { openid: 'o1', type: 'qq' }
  const failure = failureOf(layer({ url: '/api/a' }))
  await app.last().answer({ code: 2002, data: three })
  expect(input).toMatchObject({ query: {}, message: { three } })
  expect((await failure)?.isHandled).toBe(true)
})

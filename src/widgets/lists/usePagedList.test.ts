import { expect, test, vi } from 'vitest'
import { DAY, MINUTE } from '@/lib'
import { mineApi, RequestFailure } from '@/server'
import { inBackground, isInBackground } from '@/shell'
import { finishSignIn, useSessionStore } from '@/store'
import { settle, startApp } from '@/testing'
import { usePagedList, type PagedListOptions } from './usePagedList'

type PageData = string[] | { list?: string[]; data?: string[]; last_page?: number; total?: number } | null

function createList(options?: PagedListOptions<string>) {
  const asked: { page: number; last?: string; end: (data?: PageData) => Promise<unknown> }[] = []
  const list = usePagedList(
    (page, last?: string) =>
      new Promise<{ data: PageData }>((resolve, reject) => {
        /** Without data, the request fails. */
        function end(data?: PageData) {
          if (data === undefined) reject(new RequestFailure({}, true))
          else resolve({ data })
          return new Promise((done) => setTimeout(done))
        }
        asked.push({ page, last, end })
      }),
    options,
  )
  return { list, asked }
}

test.each([
  [{ list: ['a'], last_page: 1 }, undefined, 'ready', 'noMore'],
  [{ data: ['a'], last_page: 2 }, undefined, 'ready', 'idle'],
  [{ list: [], last_page: 9 }, undefined, 'empty', 'noMore'],
  [{ list: ['a'], total: 1 }, undefined, 'ready', 'noMore'],
  [{ list: ['a'], total: 2 }, undefined, 'ready', 'idle'],
  [{ list: ['a'], total: 1, last_page: 2 }, undefined, 'ready', 'idle'],
  [['a'], 2, 'ready', 'noMore'],
  [['a'], undefined, 'ready', 'idle'],
  [null, undefined, 'empty', 'noMore'],
  [undefined, undefined, 'failed', 'failed'],
])('a first page of %j (page size %s) leaves the list %s and %s', async (data, pageSize, state, more) => {
  const { list, asked } = createList({ pageSize })
  await asked[0]?.end(data)
  expect([list.state.value, list.more.value]).toEqual([state, more])
})

test('rows with an empty id are not taken for the same one', async () => {
  const { list, asked } = createList({ idOf: () => '' })
  await asked[0]?.end({ list: ['a'], total: 2 })
  void list.loadMore()
  await asked[1]?.end({ list: ['b'], total: 2 })
  expect(list.rows.value).toEqual(['a', 'b'])
})

test('a page is asked for once at a time, and again after it failed', async () => {
  const { list, asked } = createList()
  await asked[0]?.end(['a', 'b'])
  void list.loadMore()
  void list.loadMore()
  await asked[1]?.end()
  void list.loadMore()
  await asked[2]?.end(['c'])
  expect(asked).toMatchObject([{ page: 1 }, { page: 2, last: 'b' }, { page: 2, last: 'b' }])
  expect(list.rows.value).toEqual(['a', 'b', 'c'])
})

test('rows that a new record has pushed on to the next page are passed over', async () => {
  const { list, asked } = createList({ idOf: (row) => row })
  await asked[0]?.end({ list: ['b', 'c'], last_page: 2 })
  void list.loadMore()
  await asked[1]?.end({ list: ['c', 'd'], last_page: 2 })
  expect([list.rows.value, asked.length]).toEqual([['b', 'c', 'd'], 2])
})

test('after a refresh, what the user has dealt with hides none of the other rows', async () => {
  let ids = 'zyxwvutsrqponmlkjihgfedcba'
  const list = usePagedList((page) => {
    const rows = Array.from(ids.slice(3 * page - 3, 3 * page), (id) => ({ id }))
    return Promise.resolve({ data: { list: rows, last_page: Math.ceil(ids.length / 3) } })
  })
  await new Promise((done) => setTimeout(done))
  // From one page, from all of them, and from more than are left.
  for (const left of ['zywvutsrqponmlkjihgfedcba', 'zwvutsrqponmlkjihgfedca', 'zwvut']) {
    ids = left
    await list.refresh()
    while (list.more.value === 'idle') await list.loadMore()
    expect(list.rows.value.map(({ id }) => id).join('')).toBe(ids)
  }
})

test('a list is empty only once nothing follows the rows that the user has deleted', async () => {
  const { list, asked } = createList()
  await asked[0]?.end({ list: ['a'], last_page: 2 })
  list.rows.value = []
  void list.refresh()
  expect([list.state.value, list.more.value]).toEqual(['ready', 'loading'])
  await asked[1]?.end({ list: [], last_page: 1 })
  expect(list.state.value).toBe('empty')
})

test('the answer to an older question is dropped', async () => {
  const { list, asked } = createList()
  await asked[0]?.end(['old 1'])
  void list.loadMore()
  void list.startOver()
  expect(list.state.value).toBe('loading')
  await asked[2]?.end(['new'])
  await asked[1]?.end(['old 2'])
  expect(list.rows.value).toEqual(['new'])
})

test('a failed refresh leaves a finished list as it was', async () => {
  const { list, asked } = createList()
  await asked[0]?.end({ list: ['a'], last_page: 1 })
  void list.refresh()
  await asked[1]?.end()
  expect([list.rows.value, list.state.value, list.more.value]).toEqual([['a'], 'ready', 'noMore'])
})

test('a refresh asks for all pages that are held, and shows them together', async () => {
  const { list, asked } = createList()
  await asked[0]?.end(['a', 'b'])
  void list.loadMore()
  await asked[1]?.end(['c'])
  void list.refresh()
  await asked[2]?.end(['a', 'B'])
  expect(list.rows.value).toEqual(['a', 'b', 'c'])
  await asked[3]?.end(['C'])
  expect([list.rows.value, asked.at(-1), asked.length]).toMatchObject([['a', 'B', 'C'], { last: 'B' }, 4])
})

test('a refresh in the background is there for each page, so that no mask comes up on the way', async () => {
  const asked: boolean[] = []
  const list = usePagedList((page) => {
    asked.push(isInBackground())
    return Promise.resolve({ data: { list: [String(page)], last_page: 2 } })
  })
  await vi.waitUntil(() => list.state.value === 'ready')
  await list.loadMore()
  await inBackground(list.refresh)
  // The user may be far below the top.
  await inBackground(list.refreshTop)
  expect(asked).toEqual([false, false, true, true, true, true])
})

test('whoever asks for more after a failed refresh also gets what the first pages lack', async () => {
  const { list, asked } = createList()
  await asked[0]?.end({ list: ['b'], total: 2 })
  void list.refresh()
  await asked[1]?.end()
  void list.loadMore()
  await asked[2]?.end({ list: ['new'], total: 3 })
  await asked[3]?.end({ list: ['b'], total: 3 })
  expect([list.rows.value, list.more.value]).toEqual([['new', 'b'], 'idle'])
})

test('a lost refresh is made up for in silence, but no lost next page, and nothing after a sign-out', async () => {
  const app = await startApp()
  await finishSignIn({ token: 'T1', expires: DAY, user_info: { id: '1' } }, { opensMainPage: false })
  const list = usePagedList((page) => mineApi.api_feed_index({ page, page_size: 10 }))
  await app.last().answer({ code: 1, data: { list: [{ id: '1' }], last_page: 2 } })
  void list.loadMore()
  await app.last().fail()
  await app.tap('确认')
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect([app.sent.length, list.more.value]).toEqual([2, 'failed'])

  void list.refresh()
  await app.last().fail()
  await app.tap('确认')
  await vi.advanceTimersByTimeAsync(MINUTE)
  await app.last().fail()
  expect([app.sent.length, app.dialogs()]).toEqual([4, []])

  useSessionStore().signOut()
  await settle()
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(app.sent).toHaveLength(4)
})

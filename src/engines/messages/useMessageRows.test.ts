import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { DAY } from '@/lib'
import type { MsgRecord, UserRecord } from '@/server'
import { openPaths, storage } from '@/shell'
import { finishSignIn, useMessageStore, useMineStore } from '@/store'
import { settle, startApp } from '@/testing'
import { passesFilter, type MessageQuestion } from './messageFilter'
import { openPush } from './push'
import { useMessageRows } from './useMessageRows'

/** The higher its number, the older. */
const message = (number: number, more: Partial<MsgRecord> = {}): MsgRecord => ({
  log_id: String(number),
  msg_id: `m${number}`,
  skip_id: `s${number}`,
  send_time: 1000 - number,
  is_read: 0,
  ...more,
})
const range = (from: number, count: number, more?: Partial<MsgRecord>) =>
  Array.from({ length: count }, (_, index) => message(from + index, more))

async function holding(notice: MsgRecord[]) {
  const app = await startApp()
  await finishSignIn({ token: 'T', expires: DAY, user_info: { id: '7' } }, { opensMainPage: false })
  useMineStore().setUserInfo({ user: { id: '7' } as UserRecord, company: { id: '11' } })
  const messages = useMessageStore()
  void messages.fetchBatch()
  await app.last().answer({ code: 1, data: { notice } })

  return {
    ...app,
    messages,
    asked: (name: string) => new URL(app.last().url).searchParams.get(name),
    answer: (data: MsgRecord[]) => app.last().answer({ code: 1, data }),
    open(question: Partial<MessageQuestion> = {}) {
      const list =
        effectScope().run(() =>
          useMessageRows({ method: 'notice', tab_type: 'is_read', tab_value: 0, ...question }),
        ) ?? expect.unreachable()
      return { ...list, ids: () => list.rows.value.map(({ log_id }) => Number(log_id)) }
    },
  }
}

test('pages through what is held, then goes on from the end of the run, not from what a push brought', async () => {
  const app = await holding(range(1, 25))
  app.messages.refreshMsgData('notice', message(90))
  const list = app.open()
  list.loadMore()
  await settle()
  expect([list.ids().length, app.sent.length]).toEqual([20, 1])
  list.loadMore()
  await settle()
  expect([list.ids().length, app.asked('log_id'), list.more.value]).toEqual([25, '25', 'loading'])
  await app.answer([...range(26, 3), message(90)])
  expect([list.ids().length, list.more.value]).toEqual([29, 'noMore'])
})

test('a mark refills the pages shown, and the read tab puts the last one read first', async () => {
  const app = await holding([message(1, { is_read: 1 }), ...range(2, 12)])
  const unread = app.open()
  app.messages.setMsgReadData('notice', message(5))
  expect(unread.ids()).toEqual([2, 3, 4, 6, 7, 8, 9, 10, 11, 12])
  expect(app.open({ tab_value: 1 }).ids()).toEqual([5, 1])
})

test('a search reads on in pages of twenty until it has ten matches, and shows nothing else', async () => {
  const app = await holding(range(1, 3))
  const list = app.open({ term: 'abc' })
  await app.answer([...range(4, 19), message(23, { content: [{ key: '型号', value: 'ABC' }] })])
  expect([list.ids(), app.asked('log_id'), app.asked('page_size')]).toEqual([[23], '23', '20'])
  await app.answer([...range(24, 9, { title: 'Abc' }), ...range(33, 11)])
  expect([list.ids().length, list.more.value, app.sent.length]).toEqual([10, 'idle', 3])
})

test.each([
  [{ genre: [] }, false],
  [{ genre: ['1'] }, false],
  [{ genre: [2, 1] }, true],
  [{ send_time: { type: 'time', showText: '', start_date: '', end_date: 999 } }, true],
  [{ send_time: { type: 'time', showText: '', start_date: 1000, end_date: '' } }, false],
  // The list was opened the day before.
  [{ send_time: { type: 'time', showText: '今天', start_date: 1, end_date: 2 } }, true],
] satisfies [MessageQuestion['filter'], boolean][])(
  'the filter %j lets a message pass: %s',
  (filter, passes) => {
    expect(passesFilter(message(1, { genre: 1 }), filter)).toBe(passes)
  },
)

test.each(['{"method":', '{"data":{}}', '{"method":"other","data":{}}', undefined])(
  'the payload %s opens nothing',
  async (payload) => {
    await startApp()
    openPush({ payload })
    expect([openPaths(), storage.get('pushLink')]).toEqual([['pages/index'], undefined])
  },
)

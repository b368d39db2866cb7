import { expect, test } from 'vitest'
import type { MsgRecord } from '@/server'
import { getMainInfo, setMainInfo } from './cache'
import {
  closeMissing,
  emptyLists,
  isUnread,
  mark,
  refreshMsgData,
  refreshMsgDataLists,
  setBatchMsg,
  waitingTabAt,
  type MessageLists,
} from './lists'

const OWNER = { cid: '11', uid: '7' }

const todo = (log_id: string, send_time: number, more: Partial<MsgRecord> = {}): MsgRecord => ({
  log_id,
  msg_id: `m${log_id}`,
  send_time,
  is_read: 0,
  status: 1,
  ...more,
})
const holding = (...backlog: MsgRecord[]) => setBatchMsg(emptyLists(), { backlog })
const ids = ({ msgData }: MessageLists) => msgData.backlog.map(({ log_id }) => log_id).join('')
const openCount = ({ msgData }: MessageLists) =>
  msgData.backlog.filter((record) => isUnread('backlog', record)).length

test('a batch fills the gap under a frame, and doubles nothing', () => {
  const afterFrame = refreshMsgData(holding(todo('a', 10)), 'backlog', todo('d', 40))
  expect(afterFrame.completeUpTo).toBe(10)
  const lists = setBatchMsg(afterFrame, {
    backlog: [todo('d', 40), todo('c', 30, { status: 2 }), todo('b', 20), todo('a', 10)],
    notice: [],
  })
  expect([ids(lists), openCount(lists), lists.completeUpTo]).toEqual(['dcba', 3, 40])
})

test('a frame replaces its namesake and counts as unread; a push goes to its place in time', () => {
  let lists = holding(todo('c', 30), todo('a', 10, { status: 2 }))
  lists = refreshMsgData(lists, 'backlog', todo('a', 50, { status: 2 }))
  lists = refreshMsgData(lists, 'backlog', todo('b', 40))
  expect([ids(lists), openCount(lists)]).toEqual(['abc', 3])
})

test.each([
  ['an answer that was under way leaves a mark', 10, 0],
  ['a message that is sent anew loses it', 20, 1],
])('%s', (_case, time, open) => {
  const handled = mark(holding(todo('a', 10)), 'backlog', () => true, { status: 2 })
  expect(openCount(setBatchMsg(handled, { backlog: [todo('a', time)] }))).toBe(open)
  expect(openCount(refreshMsgDataLists(handled, 'backlog', [todo('a', time)], false))).toBe(open)
})

test.each([
  ['a short page closes every other', 'd', false, 'd'],
  ['an empty one closes all', '', false, ''],
  ['a full one speaks for what is newer than its last', 'a', true, 'a'],
  ['but not for others of the same instant', 'c', true, 'cba'],
])('the first page of the open to-dos: %s', (_case, named, isFull, open) => {
  const todos = [todo('d', 40), todo('c', 20), todo('b', 20), todo('a', 10)]
  const held = holding(...todos)
  const meanwhile = refreshMsgData(held, 'backlog', todo('e', 50))
  const records = todos.filter(({ log_id }) => named.includes(log_id))
  const tab = waitingTabAt('status', 1) ?? expect.unreachable()
  const lists = closeMissing(meanwhile, 'backlog', tab, held.msgData.backlog, { records, isFull })
  const stillOpen = lists.msgData.backlog.filter((record) => isUnread('backlog', record))
  expect(stillOpen.map(({ log_id }) => log_id).join('')).toBe(`e${open}`)
  // A to-do that the server sends as open is open again.
  expect(openCount(setBatchMsg(lists, { backlog: todos }))).toBe(5)
})

test('only a page without a filter makes the unbroken run longer', () => {
  const page = [todo('b', 30), todo('a', 10)]
  const [filtered, whole] = [false, true].map((continues) =>
    refreshMsgDataLists(holding(todo('c', 30)), 'backlog', page, continues),
  )
  expect([filtered?.runEnds.backlog?.log_id, whole?.runEnds.backlog?.log_id]).toEqual(['c', 'a'])
  expect(whole && ids(whole)).toBe('cba')
})

test('the cache keeps the newest hundred and the old to-dos, and its run ends where it was cut', () => {
  const many = Array.from({ length: 150 }, (_, index) =>
    todo(`${index}`, 1000 - index, { status: index === 140 ? 1 : 2 }),
  )
  setMainInfo(OWNER, holding(...many))
  const lists = getMainInfo(OWNER)
  expect([lists.msgData.backlog.length, openCount(lists), lists.completeUpTo]).toEqual([101, 1, 1000])
  expect(lists.runEnds.backlog?.log_id).toBe('99')
})

test.each([
  ["somebody else's", () => setMainInfo({ ...OWNER, uid: '8' }, holding(todo('a', 10)))],
  ['a broken', () => localStorage.setItem('kwClass11', '{"uid":"7","completeUpTo":10,"runEnds":{}}')],
])('%s cache is none', (_case, write) => {
  write()
  expect(getMainInfo(OWNER)).toEqual(emptyLists())
})

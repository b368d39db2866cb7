// The messages of one user in one company, and every rule that changes them: state and event in, state out.
// A list is always newest first and holds no `log_id` twice. Whether a message is unread follows from its record alone.
import { isObject } from '@/lib'
import type { MsgBatch, MsgMethod, MsgRecord } from '@/server'

const MSG_METHODS = [
  'backlog',
  'material',
  'notice',
  'project',
  'report',
  'warning',
  'im',
] as const satisfies MsgMethod[]

export type Marks = Partial<Pick<MsgRecord, 'is_read' | 'status' | 'read_time'>>

interface HeldMessage extends MsgRecord {
  /** What was marked on this device. A server's answer that was under way at that moment does not undo the marks. */
  marks?: Marks
}

/** A place in a list, from which the server can go on. */
export type MsgPlace = Pick<MsgRecord, 'log_id' | 'send_time'>

export interface MessageLists {
  msgData: Record<MsgMethod, readonly HeldMessage[]>
  /** The newest `send_time` of the last batch. Messages from the socket do not count: the socket may have missed others. */
  completeUpTo: number
  /** Where each list's unbroken run ends. Older records came with a filter or a push, so others may be missing there. */
  runEnds: Partial<Record<MsgMethod, MsgPlace>>
}

export function isMsgMethod(value: unknown): value is MsgMethod {
  return MSG_METHODS.some((method) => method === value)
}

export function isMsgRecord(value: unknown): value is MsgRecord {
  return isObject(value) && value.log_id != null && Number.isFinite(Number(value.send_time))
}

export function byMethod<Value>(valueOf: (method: MsgMethod) => Value): Record<MsgMethod, Value> {
  return Object.fromEntries(MSG_METHODS.map((method) => [method, valueOf(method)])) as Record<
    MsgMethod,
    Value
  >
}

export const emptyLists = (): MessageLists => ({ msgData: byMethod(() => []), completeUpTo: 0, runEnds: {} })

/** A to-do counts until it is handled, anything else until it is read. */
export function isUnread(method: MsgMethod, { status, is_read }: MsgRecord): boolean {
  return method === 'backlog' ? status === 1 : !is_read
}

/** The tabs in which messages wait, and the change that takes a message out of its tab. */
export const OPEN = { tab_type: 'status', tab_value: 1, done: { status: 2 } } as const
export const UNREAD = { tab_type: 'is_read', tab_value: 0, done: { is_read: 1 } } as const

export type WaitingTab = typeof OPEN | typeof UNREAD

/** The unread messages also wait in a list without tabs, such as that of the announcements. */
export function waitingTabAt(tab_type: string | null, tab_value: string | number): WaitingTab | undefined {
  if (tab_type === null) return UNREAD
  return [OPEN, UNREAD].find(
    (tab) => tab.tab_type === tab_type && String(tab.tab_value) === String(tab_value),
  )
}

export const placeOf = ({ log_id, send_time }: MsgPlace): MsgPlace => ({ log_id, send_time })

const newestFirst = (a: MsgPlace, b: MsgPlace) => b.send_time - a.send_time

export function merge(held: readonly HeldMessage[], records: readonly HeldMessage[]): HeldMessage[] {
  const added = new Map(records.map((record) => [record.log_id, record]))
  const kept = held.flatMap((old): HeldMessage | [] => {
    const fresh = added.get(old.log_id)
    if (!fresh) return old
    // With another `send_time`, the message has been sent anew, and loses its marks.
    if (fresh.send_time !== old.send_time) return []
    added.delete(old.log_id)
    return old.marks ? { ...fresh, ...old.marks, marks: old.marks } : fresh
  })
  return [...kept, ...added.values()].sort(newestFirst)
}

function withList(lists: MessageLists, method: MsgMethod, list: readonly HeldMessage[]): MessageLists {
  return { ...lists, msgData: { ...lists.msgData, [method]: list } }
}

/** Notes that the list has no gap down to this record. */
function withRunTo(lists: MessageLists, method: MsgMethod, oldest: MsgPlace | undefined): MessageLists {
  const end = lists.runEnds[method]
  if (!oldest || (end && end.send_time < oldest.send_time)) return lists
  return { ...lists, runEnds: { ...lists.runEnds, [method]: placeOf(oldest) } }
}

/** Adds one message, from the socket or a push. It counts as unread, whatever the record says. */
export function refreshMsgData(lists: MessageLists, method: MsgMethod, record: MsgRecord): MessageLists {
  const unread: MsgRecord = method === 'backlog' ? { ...record, status: 1 } : { ...record, is_read: 0 }
  const others = lists.msgData[method].filter(({ log_id }) => log_id !== record.log_id)
  return withList(lists, method, [unread, ...others].sort(newestFirst))
}

/** Adds a page from the server. It `continuesRun` if it was asked for without a filter, from the end of the run. */
export function refreshMsgDataLists(
  lists: MessageLists,
  method: MsgMethod,
  records: readonly MsgRecord[],
  continuesRun: boolean,
): MessageLists {
  const next = withList(lists, method, merge(lists.msgData[method], records))
  return continuesRun ? withRunTo(next, method, records.at(-1)) : next
}

/** Adds a batch: all messages that the server has from shortly before `completeUpTo` on. */
export function setBatchMsg(lists: MessageLists, batch: MsgBatch): MessageLists {
  return MSG_METHODS.reduce((next, method) => {
    const records = (batch[method] ?? []).filter(isMsgRecord).sort(newestFirst)
    if (!records[0]) return next
    const merged = withList(next, method, merge(next.msgData[method], records))
    const completeUpTo = Math.max(next.completeUpTo, records[0].send_time)
    return { ...withRunTo(merged, method, records.at(-1)), completeUpTo }
  }, lists)
}

/**
 * Takes messages out of a waiting tab that have been dealt with elsewhere. They were `held` when the tab's first page was
 * asked for, and are missing on that page. They get no `marks`, so the server can still send them as open.
 */
export function closeMissing(
  lists: MessageLists,
  method: MsgMethod,
  { tab_type, tab_value, done }: WaitingTab,
  held: readonly HeldMessage[],
  page: { records: readonly MsgRecord[]; isFull: boolean },
): MessageLists {
  const named = new Set(page.records.map(({ log_id }) => log_id))
  const end = page.isFull ? page.records.at(-1)?.send_time : undefined
  const missing = new Set(
    held.filter(
      (record) =>
        record[tab_type] === tab_value &&
        !named.has(record.log_id) &&
        // Messages with the same `send_time` as the last one may stand on the next page.
        (end === undefined || record.send_time > end),
    ),
  )
  if (missing.size === 0) return lists
  const list = lists.msgData[method].map((record) => (missing.has(record) ? { ...record, ...done } : record))
  return withList(lists, method, list)
}

export function mark(
  lists: MessageLists,
  method: MsgMethod,
  isMeant: (record: MsgRecord) => boolean,
  marks: Marks,
): MessageLists {
  const list = lists.msgData[method].map((record) =>
    isMeant(record) ? { ...record, ...marks, marks: { ...record.marks, ...marks } } : record,
  )
  return withList(lists, method, list)
}

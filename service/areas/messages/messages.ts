import type { MsgBatch, MsgMethod, MsgRecord } from '@/server/types'
import {
  oneOf,
  ownId,
  readFilter,
  Refusal,
  signedInUser,
  text,
  texts,
  wholeNumber,
  type Answers,
  type Call,
} from '../../call.ts'
import type { World } from '../../world.ts'
import { findMembership } from '../companies/world.ts'
import { LIST_FORMS } from './listForms.ts'

const METHODS = ['backlog', 'material', 'notice', 'project', 'report', 'warning', 'im'] as const

/** Newest first; of two at one instant, the one that was sent last. */
export function messagesOf(world: World, userId: string, companyId: string, method: MsgMethod): MsgRecord[] {
  return world.messages
    .filter(
      (held) => held.userId === userId && held.method === method && held.record.company_id === companyId,
    )
    .map(({ record }) => record)
    .sort((a, b) => b.send_time - a.send_time)
}

export function unreadCount(world: World, userId: string, companyId: string): number {
  return METHODS.flatMap((method) =>
    messagesOf(world, userId, companyId, method).filter(({ status, is_read }) =>
      method === 'backlog' ? status === 1 : !is_read,
    ),
  ).length
}

/** Somebody without a company asks with an empty one. */
export function askedMessages(call: Call, method: MsgMethod): MsgRecord[] {
  const [uid, cid] = [ownId(call), text(call, 'cid')]
  if (cid && !findMembership(call.world, uid, cid)) throw new Refusal('您不是该企业的成员')
  return messagesOf(call.world, uid, cid, method)
}

function olderPage<Row extends { log_id: string }>(
  call: Call,
  rows: Row[],
  passes: (row: Row) => boolean = () => true,
) {
  const after = text(call, 'log_id')
  const place = rows.findIndex(({ log_id }) => log_id === after)
  if (after && place < 0) throw new Refusal('消息不存在')
  return rows
    .slice(place + 1)
    .filter(passes)
    .slice(0, wholeNumber(call, 'page_size', 1))
}

function ownMessage(call: Call, key: 'log_id' | 'msg_id'): MsgRecord {
  const user = signedInUser(call)
  const method = oneOf(call, 'method', METHODS)
  const id = text(call, key)
  const held = call.world.messages.find(
    (message) => message.userId === user.id && message.method === method && message.record[key] === id,
  )
  if (!held) throw new Refusal('消息不存在')
  return held.record
}

function systemMessagesOf(call: Call) {
  const uid = ownId(call)
  return call.world.systemMessages.filter(({ userId }) => userId === uid)
}

export const messageAnswers: Answers = {
  'GET /ms/msg/lists'(call) {
    const since = wholeNumber(call, 'send_time', 0)
    const data: MsgBatch = { unreadNum: systemMessagesOf(call).filter(({ isRead }) => !isRead).length }
    for (const method of METHODS)
      data[method] = askedMessages(call, method).filter(({ send_time }) => send_time > since)
    return { data }
  },

  'GET /ms/msg/index': (call) => ({
    data: olderPage(call, askedMessages(call, oneOf(call, 'method', METHODS)), readFilter(call)),
  }),

  'GET /ms/form/index'(call) {
    signedInUser(call)
    return { data: LIST_FORMS[oneOf(call, 'type', METHODS)] ?? {} }
  },

  'POST /ms/msg/read'(call) {
    ownMessage(call, 'log_id').is_read = 1
    return {}
  },

  'POST /ms/msg/status'(call) {
    ownMessage(call, 'msg_id').status = oneOf(call, 'status', [2])
    return {}
  },

  /** Marks the to-dos about these requests to the administrators. */
  'POST /ms/msg/batch_status'(call) {
    const user = signedInUser(call)
    const ids = texts(call, 'ids')
    const status = oneOf(call, 'status', [2])
    const todos = messagesOf(call.world, user.id, user.currentCompanyId, 'backlog').filter(
      ({ genre, skip_id = '' }) => genre === 4 && ids.includes(skip_id),
    )
    return { data: todos.map((todo) => Object.assign(todo, { status, is_read: 1 })) }
  },

  'GET /ms/msg/sys': (call) => ({
    data: olderPage(
      call,
      systemMessagesOf(call).map(({ record }) => record),
    ),
  }),

  'POST /ms/msg/setAllMessagesRead'(call) {
    for (const message of systemMessagesOf(call)) message.isRead = true
    return {}
  },
}

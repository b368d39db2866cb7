// How the service writes to its users: a message is kept, and sent at once to whoever is listening.
import type { MsgMethod, MsgRecord, SocketFrame, SysMsgRecord } from '@/server/types'
import { administratorsOf, type HeldRequest } from './areas/companies/world.ts'
import { nextId, type World } from './world.ts'

export function sendFrame(world: World, userId: string, frame: SocketFrame): void {
  for (const socket of world.sockets) if (socket.userId === userId) socket.send(frame)
}

/** A user's socket carries the messages of all their companies. */
export function sendMessage(
  world: World,
  userId: string,
  method: MsgMethod,
  fields: Partial<MsgRecord> & { company_id: string },
): MsgRecord {
  const log_id = nextId(world)
  const status = method === 'backlog' ? 1 : undefined
  const data: MsgRecord = {
    log_id,
    msg_id: `m${log_id}`,
    send_time: world.now(),
    is_read: 0,
    status,
    ...fields,
  }
  world.messages.unshift({ userId, method, record: data })
  sendFrame(world, userId, { cmd: 'system.event', method, data })
  return data
}

const REQUEST = { icon: 'user' } as const

/** Makes a request a to-do of each of its company's administrators. */
export function tellAdministrators(
  world: World,
  { id: skip_id, companyId: company_id }: HeldRequest,
  fields: Pick<MsgRecord, 'genre' | 'url' | 'app_name' | 'title' | 'content'>,
): void {
  for (const { userId } of administratorsOf(world, company_id))
    sendMessage(world, userId, 'backlog', { ...fields, company_id, skip_id, ...REQUEST })
}

/** One of them has decided it, so it is a to-do of none. */
export function settleRequest(world: World, { id }: HeldRequest): void {
  for (const { method, record } of world.messages)
    if (method === 'backlog' && record.icon === REQUEST.icon && record.skip_id === id) record.status = 2
}

export function sendSystemMessage(
  world: World,
  userId: string,
  fields: Partial<SysMsgRecord> & Pick<SysMsgRecord, 'title' | 'content'>,
): void {
  const data: SysMsgRecord = { log_id: nextId(world), send_time: world.now(), type: 'notice', ...fields }
  world.systemMessages.unshift({ userId, record: data, isRead: false })
  sendFrame(world, userId, { cmd: 'system.event', method: 'system', data })
}

/** An account is used on one device at a time. */
export function signOutElsewhere(world: World, userId: string): void {
  const content = '您的账号已在其他设备登录。如非本人操作，请及时修改密码。'
  sendFrame(world, userId, {
    cmd: 'system.event',
    method: 'system',
    data: { type: 'be_offline', title: '下线通知', content },
  })
  for (const socket of world.sockets) {
    if (socket.userId !== userId) continue
    world.sessions.delete(socket.token)
    world.sockets.delete(socket)
  }
}

import type { PushTap } from '@/device'
import { isObject, parseJson } from '@/lib'
import { fitAnswer, type MsgMethod, type MsgRecord, type SysMsgRecord } from '@/server'
import { openAddress, storage, type Address } from '@/shell'
import { isMsgMethod, isMsgRecord, useMessageFeed, useMessageStore } from '@/store'
import { pushTarget, systemPushTarget } from './messageTarget'
import { reportFor, type MessageIds } from './openMessage'

interface PushLink extends Address {
  /** The message that the page marks as read or handled. A system message has no such marks. */
  message?: MessageIds & { method: MsgMethod }
}

declare module '@/shell' {
  interface StorageTable {
    /** The page of a push that was tapped before the app was ready for it. It waits for the same person's next sign-in. */
    pushLink: PushLink
  }
}

function decode(payload: unknown): unknown {
  const text = typeof payload === 'string' ? payload : JSON.stringify(payload ?? '')
  return parseJson(text.replaceAll('_0x25_', '%'))
}

function open({ message, ...target }: PushLink): void {
  openAddress(target, message && reportFor(message.method, message))
}

function linkOf(method: MsgMethod, record: MsgRecord, title?: string): PushLink {
  const { log_id, msg_id, is_read, status } = record
  return { ...pushTarget(method, record, title), message: { method, log_id, msg_id, is_read, status } }
}

/** Opens the page of a tapped notification, or leaves it for the main page to open. */
export function openPush({ payload, title }: PushTap): void {
  const decoded = fitAnswer('SocketFrame', decode(payload))
  if (!isObject(decoded) || !isObject(decoded.data)) return
  const { method, data } = decoded as { method: unknown; data: MsgRecord & SysMsgRecord }
  if (method !== 'system' && !isMsgMethod(method)) return

  const link = method === 'system' ? systemPushTarget(data) : linkOf(method, data, title)
  if (!useMessageFeed().isInit) {
    storage.set('pushLink', link)
    return
  }
  if (method !== 'system' && isMsgRecord(data)) useMessageStore().refreshMsgData(method, data)
  // Otherwise, the page of an earlier tap that still waits would open above this one.
  storage.remove('pushLink')
  open(link)
}

export function openPushLink(): void {
  const link = storage.get('pushLink')
  storage.remove('pushLink')
  if (link) open(link)
}

import type { MsgMethod, MsgRecord } from '@/server'
import { openAddress } from '@/shell'
import { useMessageStore, useSessionStore } from '@/store'
import { messageTargetUrl } from './messageTarget'

/** The `message` of a page that a message has opened. It speaks for that one message, and may be called often. */
export interface MessageReport {
  /** The record has been shown. */
  infoReadChange(): void
  /** It has been dealt with, or needs nothing from this user. */
  infoGenreChange(): void
}

export type MessageIds = Pick<MsgRecord, 'log_id' | 'msg_id' | 'is_read' | 'status'>

export function reportFor(method: MsgMethod, tapped: MessageIds): MessageReport {
  const [session, messages] = [useSessionStore(), useMessageStore()]
  const sessionId = session.id
  const posted = new Set<string>()

  function post(mark: 'setMsgReadData' | 'setStatusData', isDone: (message: MessageIds) => unknown) {
    const message = messages.msgData[method].find(({ log_id }) => log_id === tapped.log_id) ?? tapped
    if (session.id !== sessionId || posted.has(mark) || isDone(message)) return
    posted.add(mark)
    messages[mark](method, tapped)
  }

  return {
    infoReadChange: () => post('setMsgReadData', ({ is_read }) => is_read),
    infoGenreChange: () => post('setStatusData', ({ status }) => status === 2),
  }
}

export function detailClickFn(method: MsgMethod, message: MsgRecord): void {
  openAddress(messageTargetUrl(method, message), reportFor(method, message))
}

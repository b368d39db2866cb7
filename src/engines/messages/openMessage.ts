import type { MsgMethod, MsgRecord } from '@/server'
import { openAddress } from '@/shell'
import { useMessageStore } from '@/store'
import { messageTargetUrl } from './messageTarget'

/** A page that a message has opened gets this as its `message`. The page may call the functions more than once. */
export interface MessageReport {
  /** The record has been shown. */
  infoReadChange(): void
  /** The record has been dealt with, or needs nothing from this user. */
  infoGenreChange(): void
}

export type MessageIds = Pick<MsgRecord, 'log_id' | 'msg_id' | 'is_read' | 'status'>

export function reportFor(method: MsgMethod, tapped: MessageIds): MessageReport {
  const messages = useMessageStore()
  const present = () => messages.msgData[method].find(({ log_id }) => log_id === tapped.log_id) ?? tapped
  return {
    infoReadChange() {
      if (!present().is_read) messages.setMsgReadData(method, tapped)
    },
    infoGenreChange() {
      if (present().status !== 2) messages.setStatusData(method, tapped)
    },
  }
}

export function detailClickFn(method: MsgMethod, message: MsgRecord): void {
  openAddress(messageTargetUrl(method, message), reportFor(method, message))
}

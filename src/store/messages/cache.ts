// The top of each company's lists stays on the device, so that a start has something to show at once.
import type { MsgMethod, MsgOwner } from '@/server'
import { MESSAGE_CACHES, storage } from '@/shell'
import { byMethod, emptyLists, isUnread, merge, placeOf, type MessageLists } from './lists'

const MOST_RECORDS = 100

interface MsgCache extends MessageLists {
  /** Kept apart, so that an old to-do still counts when a hundred newer ones have been handled. */
  unreadMsgData: MessageLists['msgData']
  /** The key names only the company, and somebody else may have signed in from another tab. */
  uid: string
}

declare module '@/shell' {
  interface StorageTable {
    [cacheKey: `${typeof MESSAGE_CACHES}${string}`]: MsgCache
  }
}

export function dropMessageCaches(): void {
  storage.removeWhere((key) => key.startsWith(MESSAGE_CACHES))
}

export function setMainInfo({ cid, uid }: MsgOwner, { msgData, runEnds, completeUpTo }: MessageLists): void {
  const top = byMethod((method) => msgData[method].slice(0, MOST_RECORDS))
  const unreadOf = (method: MsgMethod) => msgData[method].filter((record) => isUnread(method, record))

  /** Only the top of a list is stored, so an unbroken run that reaches further down is cut there, too. */
  function endOf(method: MsgMethod) {
    const end = runEnds[method]
    const last = top[method].at(-1)
    return end && last && last.send_time > end.send_time ? placeOf(last) : end
  }

  storage.set(`${MESSAGE_CACHES}${cid}`, {
    uid,
    completeUpTo,
    msgData: top,
    unreadMsgData: byMethod((method) => unreadOf(method).slice(0, MOST_RECORDS)),
    runEnds: byMethod(endOf),
  })
}

/** Empty lists, unless there is a cache of this user's. */
export function getMainInfo({ cid, uid }: MsgOwner): MessageLists {
  const cache = storage.get(`${MESSAGE_CACHES}${cid}`)
  if (cache?.uid !== uid) return emptyLists()
  const { msgData, unreadMsgData, completeUpTo, runEnds } = cache
  try {
    return {
      msgData: byMethod((method) => merge(msgData[method], unreadMsgData[method])),
      completeUpTo,
      runEnds,
    }
  } catch {
    // The cache was written by another release, which knew other kinds of messages.
    return emptyLists()
  }
}

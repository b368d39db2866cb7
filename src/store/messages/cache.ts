// The top of each company's lists stays on the device, so that a start has something to show at once.
import { isObject } from '@/lib'
import type { MsgMethod, MsgOwner } from '@/server'
import { storage } from '@/shell'
import { byMethod, emptyLists, isMsgRecord, isUnread, merge, placeOf, type MessageLists } from './lists'

const PREFIX = 'kwClass'
const MOST_RECORDS = 100

interface MsgCache extends MessageLists {
  /** Kept apart, so that an old to-do still counts when a hundred newer ones have been handled. */
  unreadMsgData: MessageLists['msgData']
  /** The key names only the company, and somebody else may have signed in from another tab. */
  uid: string
}

declare module '@/shell' {
  interface StorageTable {
    [cacheKey: `kwClass${string}`]: MsgCache
  }
}

/** Removes the cached messages of every company. */
export function dropMessageCaches(): void {
  storage.removeWhere((key) => key.startsWith(PREFIX))
}

export function setMainInfo({ cid, uid }: MsgOwner, { msgData, runEnds, completeUpTo }: MessageLists): void {
  const top = byMethod((method) => msgData[method].slice(0, MOST_RECORDS))
  const unreadOf = (method: MsgMethod) => msgData[method].filter((record) => isUnread(method, record))

  function cutRunEnd(method: MsgMethod) {
    const [end, last] = [runEnds[method], top[method].at(-1)]
    const isCut = end && last && !top[method].some(({ log_id }) => log_id === end.log_id)
    return isCut && last.send_time >= end.send_time ? placeOf(last) : end
  }

  storage.set(`${PREFIX}${cid}`, {
    uid,
    completeUpTo,
    msgData: top,
    unreadMsgData: byMethod((method) => unreadOf(method).slice(0, MOST_RECORDS)),
    runEnds: byMethod(cutRunEnd),
  })
}

/** Empty lists, unless there is a sound cache of this user's. */
export function getMainInfo({ cid, uid }: MsgOwner): MessageLists {
  const cache = storage.get(`${PREFIX}${cid}`)
  if (cache?.uid !== uid || !Number.isFinite(cache.completeUpTo) || !isObject(cache.runEnds))
    return emptyLists()
  const { completeUpTo, runEnds } = cache
  try {
    const read = (method: MsgMethod) =>
      merge(
        cache.msgData[method].filter(isMsgRecord),
        cache.unreadMsgData[method].filter(isMsgRecord),
        'older',
      )
    return { msgData: byMethod(read), completeUpTo, runEnds }
  } catch {
    // Half a cache would claim to be complete.
    return emptyLists()
  }
}

import { deepCloneByJSON, isObject, isSameData } from '@/lib'
import { isLost, isRefusal, reportUnhandled, RequestFailure, type Arrival } from '@/server'
import { holdMask, inBackground, keepPageOpen, onSuspend, showToast, useOwnPage } from '@/shell'
import { isSure, popup } from '@/store'
import { isThere } from './merging'

/** One attempt to send something. */
interface Try<Sent> {
  sent: Sent
  /** The ids of the entries that the server had before. Missing if it did not tell. */
  before?: string[]
}

/**
 * Compares the fields that have the same name in both. Where there are none, any new entry is taken for what was sent. Then
 * `fetchAlike` must leave out what others may have added.
 */
function saysSame({ id: _, ...entry }: { id: string }, sent: unknown): boolean {
  const fields: Record<string, unknown> = entry
  return (
    !isObject(sent) || Object.keys(sent).every((key) => !(key in fields) || isThere(sent[key], fields[key]))
  )
}

/** A server that refuses to tell, or whose answer cannot be read, must not stop a save. If need be, the user decides. */
function orUnknown(error: unknown): undefined {
  if (isRefusal(error)) return
  if (error instanceof RequestFailure) throw error
  reportUnhandled(error)
}

/**
 * Sends something new, and sees to it that the server stores it only once though an answer may be lost. A try has arrived if
 * the server has an entry that it did not have before, and that says the same.
 */
export function useAdding() {
  const { takeKept, isOpen } = useOwnPage()
  /** The last try, for as long as nobody knows whether it has arrived. A page may only add one kind of thing. */
  let last = takeKept('last sent') as Try<unknown> | undefined
  onSuspend(() => last && { 'last sent': last })

  /**
   * `fetchAlike` gives the entries among which the new one will be. Gives the answer of `write`, or the entry of an earlier
   * try that has arrived. Gives undefined if nothing was sent: the user has left, or does not want to send a second one.
   */
  async function add<Sent, Stored extends { id: string }, Answer>(
    data: Sent,
    fetchAlike: (sent: Sent) => Promise<readonly Stored[]>,
    write: (sent: Sent, arrival: Arrival<Stored>) => Promise<Answer>,
    isSent: (entry: Stored, sent: Sent) => boolean | Promise<boolean> = saysSame,
  ): Promise<Answer | { data: Stored } | undefined> {
    const sent = deepCloneByJSON(data)
    const earlier = last as Try<Sent> | undefined

    /** Gives the entry that the try has become, false if it has not arrived, and undefined if nobody can tell. */
    async function find({ sent, before }: Try<Sent>): Promise<Stored | false | undefined> {
      if (!before) return undefined
      const present = await inBackground(() => fetchAlike(sent))
      const since = present.filter(({ id }) => !before.includes(id))
      for (const entry of since) {
        // An entry that cannot be read proves nothing.
        if (await inBackground(async () => isSent(entry, sent)).catch(() => false)) return entry
      }
      // What is new and says otherwise may be a colleague's, or may be this one, changed by a colleague since.
      return since.length === 0 ? false : undefined
    }

    async function look() {
      const present = await inBackground(() => fetchAlike(sent)).catch(orUnknown)
      // This comes last, since the earlier try may be arriving just now.
      const found = earlier ? await find(earlier).catch(orUnknown) : false
      return { found, before: present?.map(({ id }) => id) }
    }

    const mask = holdMask()
    const { found, before } = await keepPageOpen(look)
      .finally(() => mask.release())
      .catch((error: unknown) => {
        // Nothing that is asked in the background shows its failure by itself.
        if (isOpen() && isLost(error))
          void popup.openFailure({ title: '错误', content: error.message, showCancel: false })
        throw error
      })

    if (found && isSameData(earlier?.sent, sent)) {
      last = undefined
      showToast('提交成功', { icon: 'success', mask: true })
      return { data: found }
    }
    const mayHaveArrived = found !== false
    if (!isOpen() || (mayHaveArrived && !(await wantsAnother()))) return undefined

    const tried = { sent, before }
    try {
      const answer = await write(sent, {
        // Called just before the request goes out. It does not if the user has switched company at a PC meanwhile.
        noteSent: () => void (last = tried),
        hasArrived: () => find(tried),
      })
      last = undefined
      return answer
    } catch (error) {
      // What the server has refused is not stored, but the earlier try may still arrive.
      if (isRefusal(error)) last = earlier
      throw error
    }
  }

  return { add }
}

const wantsAnother = () =>
  isSure('上次提交的内容可能已保存，请先核对。是否再提交一份？', {
    confirmText: '再提交',
    cancelText: '不用了',
  })

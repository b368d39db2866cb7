import { deepCloneByJSON, isObject, isSameData } from '@/lib'
import { isLost, isRefusal, reportUnhandled, RequestFailure, type Arrival } from '@/server'
import { holdMask, inBackground, keepPageOpen, onSuspend, showToast, useOwnPage } from '@/shell'
import { isSure, popup } from '@/store'
import { saysSame } from './merging'

/** One attempt to send something. */
interface Try<Sent> {
  sent: Sent
  /** The ids of the entries that the server had before. Missing if the server did not tell. */
  knownIds?: string[]
}

/**
 * Compares the fields that have the same name in both. Where there are none, any new entry is taken for what was sent. Then
 * `fetchAlike` must leave out what others may have added.
 */
const hasSameFields = ({ id: _, ...entry }: { id: string }, sent: unknown) =>
  !isObject(sent) || saysSame(sent, { ...sent, ...entry })

/** Without an answer, the save ends. If the server refuses to tell, or the page cannot use the answer, the save goes on. */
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
  /** The last try, until it is known whether it has arrived. A page may only add one kind of thing. */
  let unsettledTry = takeKept('last sent') as Try<unknown> | undefined
  onSuspend(() => unsettledTry && { 'last sent': unsettledTry })

  /**
   * `fetchAlike` gives the list in which the new entry will stand. Gives the answer of `write`, or the entry of the previous
   * try if that has arrived. Gives undefined if nothing was sent: the user has left, or does not want to send a second one.
   */
  async function add<Sent, Stored extends { id: string }, Answer>(
    data: Sent,
    fetchAlike: (sent: Sent) => Promise<readonly Stored[]>,
    write: (sent: Sent, arrival: Arrival<Stored>) => Promise<Answer>,
    isSent: (entry: Stored, sent: Sent) => boolean | Promise<boolean> = hasSameFields,
  ): Promise<Answer | { data: Stored } | undefined> {
    const sent = deepCloneByJSON(data)
    const previousTry = unsettledTry as Try<Sent> | undefined

    /** Gives what has come to the server since a try. Undefined if the server did not tell what it had before. */
    async function fetchNewEntries({ sent: content, knownIds }: Try<Sent>): Promise<Stored[] | undefined> {
      if (!knownIds) return undefined
      const entries = await inBackground(() => fetchAlike(content))
      return entries.filter(({ id }) => !knownIds.includes(id))
    }

    /** An entry that cannot be read proves nothing. */
    async function findSent(newEntries: Stored[] = []): Promise<Stored | undefined> {
      for (const entry of newEntries)
        if (await inBackground(async () => isSent(entry, sent)).catch(() => false)) return entry
      return undefined
    }

    /** Asks the server what it has before this try, and what has become of the previous one. */
    async function askServer() {
      const mask = holdMask()
      try {
        const entries = await inBackground(() => fetchAlike(sent)).catch(orUnknown)
        // This comes last, since the previous try may be arriving just now.
        const newEntries = previousTry ? await fetchNewEntries(previousTry).catch(orUnknown) : []
        return {
          knownIds: entries?.map(({ id }) => id),
          arrivedEntry: isSameData(previousTry?.sent, sent) ? await findSent(newEntries) : undefined,
          // What is new may be a colleague's, or the previous try, changed since. So may what the server did not tell.
          mayHaveArrived: newEntries?.length !== 0,
        }
      } catch (error) {
        // Nothing that is asked in the background shows its failure by itself.
        if (isOpen() && isLost(error)) void popup.openFailure({ title: '错误', content: error.message })
        throw error
      } finally {
        mask.release()
      }
    }

    const { knownIds, arrivedEntry, mayHaveArrived } = await keepPageOpen(askServer)
    if (arrivedEntry) {
      unsettledTry = undefined
      showToast('提交成功', { icon: 'success' })
      return { data: arrivedEntry }
    }
    if (!isOpen() || (mayHaveArrived && !(await wantsAnother()))) return undefined

    const thisTry = { sent, knownIds }
    try {
      const answer = await write(sent, {
        // Not called if the request does not go out, as when the user has just switched company at a PC.
        noteSent: () => void (unsettledTry = thisTry),
        hasArrived: async () => findSent(await fetchNewEntries(thisTry)),
      })
      unsettledTry = undefined
      return answer
    } catch (error) {
      // What the server has refused is not stored, but the previous try may still arrive.
      if (isRefusal(error)) unsettledTry = previousTry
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

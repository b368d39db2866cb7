import { deepCloneByJSON, isSameData } from '@/lib'
import { isLost, isRefusal, type Arrival } from '@/server'
import { holdBack, holdMask, inBackground, onShow, onSuspend, showToast, useOwnPage } from '@/shell'
import { popup } from '@/store'

export interface Entry {
  id: string
  /** Tells the user which one it is. */
  title?: string
}

/** One attempt to send something. */
interface Try<Sent> {
  sent: Sent
  /** The ids of the entries that the server had before this try. */
  before: string[]
}

/** How to find out whether the server has what was sent. */
export interface Search<Sent, Stored> {
  /** Gives all entries that could be `sent`: those of this user, or of the same name. `known` are ids of older entries. */
  fetchAlike: (sent: Sent, known?: readonly string[]) => Promise<readonly Stored[]>
  /** Needed where `fetchAlike` may give others, too. */
  isSent?: (entry: Stored, sent: Sent) => boolean | Promise<boolean>
}

/** A server without entries may answer null, on which most callers' `fetchAlike` throws. That must not stop a save. */
async function fetchFor<Sent, Stored extends Entry>(
  { fetchAlike }: Search<Sent, Stored>,
  sent: Sent,
  known?: readonly string[],
): Promise<readonly Stored[]> {
  try {
    return await inBackground(() => fetchAlike(sent, known))
  } catch (error) {
    if (error instanceof TypeError) return []
    throw error
  }
}

interface Found<Stored> {
  /** The entries that the server did not have before the try. */
  since: readonly Entry[]
  /** The one of them that says what was sent. */
  proven?: Stored
}

async function findSince<Sent, Stored extends Entry>(
  { sent, before }: Try<Sent>,
  search: Search<Sent, Stored>,
): Promise<Found<Stored>> {
  const { isSent = () => true } = search
  const since = (await fetchFor(search, sent, before)).filter(({ id }) => !before.includes(id))
  for (const proven of since) {
    // An entry that cannot be read proves nothing.
    const isIt = await inBackground(async () => isSent(proven, sent)).catch(() => false)
    if (isIt) return { since, proven }
  }
  return { since }
}

/** If the server refuses to tell about the earlier try, the user decides. A lasting refusal would else stop every save. */
function orDoubt(error: unknown): Found<never> {
  if (!isRefusal(error)) throw error
  return { since: [{ id: '' }] }
}

/**
 * Sends something new, and sees to it that the server stores it only once though an answer may be lost. A try has arrived if
 * the server has an entry that it did not have before, and that says the same. `add` looks for one before it sends again.
 */
export function useAdding() {
  const { takeKept, isOpen } = useOwnPage()
  /** The last try, for as long as nobody knows whether it has arrived. */
  let last = takeKept('last sent') as Try<unknown> | undefined
  onSuspend(() => last && { 'last sent': last })
  let fetchAll: (() => Promise<readonly Entry[]>) | undefined
  /** The answer to `fetchAll`. Each save begins a new record, since an answer from before the save may come late. */
  let ahead: { present?: readonly Entry[] } = {}

  /** Asks before the tap what the server has, so that the user need not wait then. Call it again for each new entry. */
  function askAhead(fetch: () => Promise<readonly Entry[]>): void {
    const asked = ahead
    fetchAll = fetch
    inBackground(fetch).then(
      (present) => (asked.present = present),
      () => undefined,
    )
  }

  function forgetTry(): void {
    last = undefined
    ahead = {}
  }

  // The user may have sent something at a PC meanwhile.
  onShow((reason) => fetchAll && (reason === 'app' || reason === 'page') && askAhead(fetchAll))

  /** A question in the background gives up after a minute, but shows no failure by itself. */
  function showFailure(error: unknown): never {
    if (isOpen() && (isLost(error) || isRefusal(error)))
      void popup.openFailure({ title: '错误', content: error.message, showCancel: false })
    throw error
  }

  /**
   * Gives the answer of `write`, or the entry of an earlier try that has arrived. Gives undefined if nothing was sent: the
   * user has left, or was asked whether to send a second one and declined.
   */
  async function add<Sent, Stored extends Entry, Answer>(
    data: Sent,
    search: Search<Sent, Stored>,
    write: (sent: Sent, arrival: Arrival<Stored>) => Promise<Answer>,
  ): Promise<Answer | { data: Stored } | undefined> {
    const sent = deepCloneByJSON(data)
    const earlier = last as Try<Sent> | undefined

    async function look() {
      // Without knowing what was there before, nobody could tell later whether this try has arrived.
      const present = (!earlier && ahead.present) || (await fetchFor(search, sent))
      // This comes last, since the earlier try may be arriving just now.
      const found: Found<Stored> = earlier ? await findSince(earlier, search).catch(orDoubt) : { since: [] }
      return { ...found, before: [...present, ...found.since].map(({ id }) => id) }
    }

    const [mask, releaseBack] = [holdMask(), holdBack()]
    const { since, proven, before } = await look()
      .finally(releaseBack)
      .finally(() => mask.release())
      .catch(showFailure)

    const candidate = proven ?? since[0]
    if (earlier && candidate) {
      const isRepeated = proven && isSameData(earlier.sent, sent)
      const name = candidate.title ? `（${candidate.title}）` : ''
      const content = `上次提交的内容可能已保存${name}，但不含之后的修改。是否再提交一份？`
      const buttons = { confirmText: '再提交', cancelText: '不用了' }
      const button = isRepeated
        ? 'cancel'
        : isOpen() && (await popup.ask({ title: '提示', content, ...buttons }))
      if (button === 'cancel' && proven) {
        forgetTry()
        if (isRepeated) showToast('提交成功', { icon: 'success', mask: true })
        return { data: proven }
      }
      // Without a proof, the page stays as it is, with all that was typed.
      if (button !== 'confirm') return undefined
    }
    if (!isOpen()) return undefined

    const tried = { sent, before }
    try {
      const answer = await write(sent, {
        noteSent: () => void (last = tried),
        hasArrived: async () => (await findSince(tried, search)).proven,
      })
      forgetTry()
      return answer
    } catch (error) {
      // The server has not stored this try, but the earlier one may still arrive.
      if (isRefusal(error)) last = earlier
      throw error
    }
  }

  return { add, askAhead }
}

import { deepCloneByJSON, isSameData } from '@/lib'
import { isLost, isRefusal, reportUnhandled, RequestFailure, type Arrival } from '@/server'
import { holdBack, holdMask, inBackground, onSuspend, showToast, useOwnPage } from '@/shell'
import { popup } from '@/store'

export interface Entry {
  id: string
  /** Tells the user which one it is. */
  title?: string
}

/** One attempt to send something. */
interface Try<Sent> {
  sent: Sent
  /** The ids of the entries that the server had before this try. Missing if the server's answer could not be read. */
  before?: string[]
}

/** How to find out whether the server has what was sent. */
export interface Search<Sent, Stored> {
  /** Gives all entries that could be `sent`: those of this user, or of the same name. `known` are ids of older entries. */
  fetchAlike: (sent: Sent, known?: readonly string[]) => Promise<readonly Stored[]>
  /** Needed where `fetchAlike` may give others, too. */
  isSent?: (entry: Stored, sent: Sent) => boolean | Promise<boolean>
}

interface Found<Stored> {
  /** The entries that the server did not have before the try. */
  since: readonly Stored[]
  /** The one of them that says what was sent. */
  proven?: Stored
}

const idsOf = (entries: readonly Entry[]) => entries.map(({ id }) => id)

/** Gives undefined if nobody knows what was there before the try. */
async function findSince<Sent, Stored extends Entry>(
  { sent, before }: Try<Sent>,
  { fetchAlike, isSent = () => true }: Search<Sent, Stored>,
): Promise<Found<Stored> | undefined> {
  if (!before) return undefined
  const present = await inBackground(() => fetchAlike(sent, before))
  const since = present.filter(({ id }) => !before.includes(id))
  for (const proven of since) {
    // An entry that cannot be read proves nothing.
    const isIt = await inBackground(async () => isSent(proven, sent)).catch(() => false)
    if (isIt) return { since, proven }
  }
  return { since }
}

/** A server that refuses to tell, or whose answer cannot be read, must not stop a save. If need be, the user decides. */
function orUnknown(error: unknown): undefined {
  if (isRefusal(error)) return
  if (error instanceof RequestFailure) throw error
  reportUnhandled(error)
}

/** `alike` may be what was sent last. */
function askForAnother(alike?: Entry) {
  const name = alike?.title ? `（${alike.title}）` : ''
  const content = `上次提交的内容可能已保存${name}，但不含之后的修改。是否再提交一份？`
  return popup.ask({ title: '提示', content, confirmText: '再提交', cancelText: '不用了' })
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
  /** The ids that `askAhead` has found. Each save begins a new record, since an answer from before the save may come late. */
  let ahead: { before?: string[] } = {}

  /** Asks before the tap what the server has, so that the user need not wait then. Call it again for each new entry. */
  function askAhead(fetch: () => Promise<readonly Entry[]>): void {
    const asked = ahead
    inBackground(fetch)
      .then((present) => (asked.before = idsOf(present)))
      .catch(() => undefined)
  }

  function forgetTry(): void {
    last = undefined
    ahead = {}
  }

  /** A question in the background gives up after a minute, but shows no failure by itself. */
  function showFailure(error: unknown): never {
    if (isOpen() && isLost(error))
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
    const fetchIds = async () => idsOf(await inBackground(() => search.fetchAlike(sent)))

    async function look() {
      // Without knowing what was there before, nobody could tell later whether this try has arrived.
      const before = (!earlier && ahead.before) || (await fetchIds().catch(orUnknown))
      // This comes last, since the earlier try may be arriving just now.
      const found = earlier ? await findSince(earlier, search).catch(orUnknown) : { since: [] }
      return { before, found }
    }

    const [mask, releaseBack] = [holdMask(), holdBack()]
    const { before, found } = await look()
      .finally(releaseBack)
      .finally(() => mask.release())
      .catch(showFailure)

    if (found?.proven && isSameData(earlier?.sent, sent)) {
      forgetTry()
      showToast('提交成功', { icon: 'success', mask: true })
      return { data: found.proven }
    }
    // The server has something like the earlier try, or nobody can tell whether it has.
    if (!found || found.since.length > 0) {
      const button = isOpen() && (await askForAnother(found?.proven ?? found?.since[0]))
      if (button === 'cancel' && found?.proven) {
        forgetTry()
        return { data: found.proven }
      }
      // Without a proof, the page stays as it is, with all that was typed.
      if (button !== 'confirm') return undefined
    }
    if (!isOpen()) return undefined

    const tried = { sent, before: before && [...before, ...idsOf(found?.since ?? [])] }
    try {
      const answer = await write(sent, {
        noteSent: () => void (last = tried),
        hasArrived: async () => (await findSince(tried, search))?.proven,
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

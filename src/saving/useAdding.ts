import { deepCloneByJSON, isSameData } from '@/lib'
import { isLost, isRefusal, type Arrival } from '@/server'
import { holdBack, holdMask, inBackground, onShow, onSuspend, showToast, useOwnPage } from '@/shell'
import { popup } from '@/store'

export interface Entry {
  id: string
  /** For the user, who may have sent another one elsewhere. */
  title?: string
}

interface Try<Sent> {
  sent: Sent
  /** The ids of all that was alike before. */
  before: string[]
}

/** How the server is asked about what was sent, now or by an earlier try. */
export interface Search<Sent, Stored> {
  /** The entries that could be it, such as the user's own, or those with its name. `known` are the ids of older ones. */
  fetchAlike: (sent: Sent, known?: readonly string[]) => Promise<readonly Stored[]>
  /** Which one is, if others may be among them. */
  isSent?: (entry: Stored, sent: Sent) => boolean | Promise<boolean>
}

/** A server that has none may answer null, which few callers expect. It must not stop a save. */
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
  /** What the server has only since the last try. */
  since: readonly Entry[]
  /** Which of it says what was sent. */
  proven?: Stored
}

async function findSince<Sent, Stored extends Entry>(
  { sent, before }: Try<Sent>,
  search: Search<Sent, Stored>,
): Promise<Found<Stored>> {
  const { isSent = () => true } = search
  const since = (await fetchFor(search, sent, before)).filter(({ id }) => !before.includes(id))
  for (const proven of since) {
    // One that cannot be read is no proof.
    const isIt = await inBackground(async () => isSent(proven, sent)).catch(() => false)
    if (isIt) return { since, proven }
  }
  return { since }
}

/** A question in the background gives up after a minute, where others may take ten, and shows nothing. */
function showFailure(error: unknown): never {
  if (isLost(error) || isRefusal(error))
    void popup.openFailure({ title: '错误', content: error.message, showCancel: false })
  throw error
}

/** A server that refuses to tell leaves a doubt. Otherwise nothing could be sent any more where it always does. */
function orDoubt(error: unknown): Found<never> {
  if (!isRefusal(error)) throw error
  return { since: [{ id: '' }] }
}

/**
 * For something new, which is stored once though an answer may be lost. It counts as stored only with a proof: an entry that
 * the server has only since it was sent, and that says the same. After a try without one, the next asks the user.
 */
export function useAdding() {
  const { takeKept, isOpen } = useOwnPage()
  /** While nobody knows what has become of it. */
  let last = takeKept('last sent') as Try<unknown> | undefined
  onSuspend(() => last && { 'last sent': last })
  let fetchAll: (() => Promise<readonly Entry[]>) | undefined
  /** What that has told. Each save begins a new one, since an answer from before it may come late. */
  let ahead: { present?: readonly Entry[] } = {}

  /** Spares the user the wait at the tap, where all that could be alike is known before. Call it again for each new one. */
  function askAhead(fetch: () => Promise<readonly Entry[]>): void {
    const asked = ahead
    fetchAll = fetch
    inBackground(fetch).then(
      (present) => (asked.present = present),
      () => undefined,
    )
  }

  /** It is settled what has become of the last try. */
  function forgetTry(): void {
    last = undefined
    ahead = {}
  }

  // They may have sent something at a PC meanwhile.
  onShow((reason) => fetchAll && (reason === 'app' || reason === 'page') && askAhead(fetchAll))

  /** Gives nothing where the user has left, or wants no other one though nothing proves the first. */
  async function add<Sent, Stored extends Entry, Answer>(
    data: Sent,
    search: Search<Sent, Stored>,
    write: (sent: Sent, arrival: Arrival<Stored>) => Promise<Answer>,
  ): Promise<Answer | { data: Stored } | undefined> {
    const sent = deepCloneByJSON(data)
    const earlier = last as Try<Sent> | undefined

    async function look() {
      // Nothing is sent before the server has told what is there, or nobody could know later whether it has arrived.
      const present = (!earlier && ahead.present) || (await fetchFor(search, sent))
      // Asked last, since the earlier try may be arriving just now.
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
      // Whoever has left meanwhile can send no other one.
      const button = isRepeated
        ? 'cancel'
        : isOpen() && (await popup.ask({ title: '提示', content, ...buttons }))
      if (button === 'cancel' && proven) {
        forgetTry()
        if (isRepeated) showToast('提交成功', { icon: 'success', mask: true })
        return { data: proven }
      }
      // Without a proof, what was typed stays until the user leaves it.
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
      // The earlier one may still arrive.
      if (isRefusal(error)) last = earlier
      throw error
    }
  }

  return { add, askAhead }
}

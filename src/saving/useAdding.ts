import { deepCloneByJSON, delay, isSameData, SECOND } from '@/lib'
import { isRefusal, type Arrival } from '@/server'
import { holdBack, holdMask, inBackground, onShow, onSuspend, showToast, useOwnPage } from '@/shell'
import { popup } from '@/store'

export interface Entry {
  id: string
  /** For the user, who may have sent another one elsewhere. */
  title?: string
}

interface Try<Sent> {
  sent: Sent
  /** The ids of all that was alike before. Absent where nobody could tell, which leaves no proof. */
  before?: string[]
}

/** How the server is asked about what was sent, now or by an earlier try. */
export interface Search<Sent, Stored> {
  /** The entries that could be it, such as the user's own, or those with its name. `known` are the ids of older ones. */
  fetchAlike: (sent: Sent, known?: readonly string[]) => Promise<readonly Stored[]>
  /** Which one is, if others may be among them. */
  isSent?: (entry: Stored, sent: Sent) => boolean | Promise<boolean>
}

/** A candidate is there only since that try. It is also proven if it says what was sent. */
async function findSince<Sent, Stored extends Entry>(
  { sent, before = [] }: Try<Sent>,
  { fetchAlike, isSent = () => true }: Search<Sent, Stored>,
): Promise<{ candidate?: Stored; proven?: Stored }> {
  const since = (await fetchAlike(sent, before)).filter(({ id }) => !before.includes(id))
  for (const entry of since) {
    // One that cannot be read is no proof.
    const isIt = await inBackground(async () => isSent(entry, sent)).catch(() => false)
    if (isIt) return { candidate: entry, proven: entry }
  }
  return { candidate: since[0] }
}

/** What was there before only helps to prove it later. Without it, the save goes out all the same. */
const PATIENCE = 8 * SECOND

/**
 * For something new, which is stored once though an answer may be lost. It counts as stored only with a proof: an entry that
 * the server has only since it was sent, and that says the same. After a try without one, the next asks the user.
 */
export function useAdding() {
  const { takeKept, isOpen } = useOwnPage()
  /** While nobody knows what has become of it. */
  let last = takeKept('last try') as Try<unknown> | undefined
  onSuspend(() => last && { 'last try': last })
  let fetchAll: (() => Promise<readonly Entry[]>) | undefined
  let ahead: Promise<readonly Entry[]> | undefined

  /** Spares the user the wait at the tap, where all that could be alike is known before. Call it again for each new one. */
  function askAhead(fetch: typeof fetchAll): void {
    fetchAll = fetch
    ahead = fetch && inBackground(fetch)
    ahead?.catch(() => (ahead = undefined))
  }

  // They may have sent something at a PC meanwhile.
  onShow((reason) => (reason === 'app' || reason === 'page') && askAhead(fetchAll))

  /** Gives nothing where the user has left, or wants no other one though nothing proves the first. */
  async function add<Sent, Stored extends Entry, Answer>(
    data: Sent,
    search: Search<Sent, Stored>,
    write: (sent: Sent, arrival: Arrival<Stored>) => Promise<Answer>,
  ): Promise<Answer | { data: Stored } | undefined> {
    const sent = deepCloneByJSON(data)
    const earlier = last as Try<Sent> | undefined

    async function look() {
      // After a doubtful try, nothing more is sent before the server could be asked about it.
      const since = earlier && (await findSince(earlier, search))
      const asking = (!earlier && ahead) || inBackground(() => search.fetchAlike(sent))
      const present = await Promise.race([asking, delay(PATIENCE)]).catch(() => undefined)
      return { ...since, present }
    }

    const [mask, releaseBack] = [holdMask(), holdBack()]
    const { candidate, proven, present } = await look()
      .finally(releaseBack)
      .finally(() => mask.release())

    if (earlier && candidate) {
      const isRepeated = proven && earlier.before && isSameData(earlier.sent, sent)
      const name = candidate.title ? `（${candidate.title}）` : ''
      const content = `上次提交的内容可能已保存${name}，但不含之后的修改。是否再提交一份？`
      const buttons = { confirmText: '再提交', cancelText: '不用了' }
      const button = isRepeated ? 'cancel' : await popup.ask({ title: '提示', content, ...buttons })
      if (button === 'cancel' && proven) {
        last = undefined
        if (isRepeated) showToast('提交成功', { icon: 'success', mask: true })
        return { data: proven }
      }
      // Without a proof, what was typed stays until the user leaves it.
      if (button !== 'confirm') return undefined
    }
    if (!isOpen()) return undefined

    const tried = { sent, before: present?.map(({ id }) => id) }
    try {
      const answer = await write(sent, {
        noteSent: () => void (last = tried),
        hasArrived: async () => (present ? (await findSince(tried, search)).proven : undefined),
      })
      last = ahead = undefined
      return answer
    } catch (error) {
      if (isRefusal(error)) last = undefined
      throw error
    }
  }

  return { add, askAhead }
}

import { delay, SECOND } from '@/lib'
import { isRefusal, RequestFailure, type Arrival } from '@/server'
import { CONNECTION_TEXT, holdBack, holdMask, inBackground, onSuspend, useOwnPage } from '@/shell'
import { popup } from '@/store'

interface Entry {
  id: string
  /** For the user, who may have sent another one elsewhere. */
  title?: string
}

interface AddingOptions<Stored> {
  /** What `fetchAlike` gave a while ago, which spares the user the wait. */
  ahead?: Promise<readonly Stored[]>
  /** Where other things of the user may be among them: whether one is what was sent. */
  isSent?: (entry: Stored) => Promise<boolean>
}

const isUnsent = (error: unknown) => error instanceof RequestFailure && error.errMsg === CONNECTION_TEXT.lost

/** What is there is only a proof for later. Without it, the save goes out all the same. */
const PATIENCE = 8 * SECOND

/**
 * For something new, which is stored once though an answer may be lost. It counts as stored only with a proof: an entry that
 * the server has only since it was sent. After a try without one, the next asks the user.
 */
export function useAdding(name = 'stored before') {
  const { takeKept, isOpen } = useOwnPage()
  /** The ids that are known from before the last try, while nobody knows what has become of that. */
  let before = takeKept(name) as string[] | undefined
  /** Finds that one, though the user may have changed its name since. */
  let fetchLast: (() => Promise<readonly Entry[]>) | undefined
  onSuspend(() => before && { [name]: before })

  /**
   * `fetchAlike` gives the entries that could be the new one, such as the user's own, or those with the name that is sent now:
   * the next try asks it again. `write` gets what it takes along. Nothing where the user has left, or has not decided yet.
   */
  return async function add<Stored extends Entry, Answer>(
    fetchAlike: () => Promise<readonly Stored[]>,
    write: (arrival: Arrival<Stored>) => Promise<Answer>,
    { ahead, isSent = () => Promise.resolve(true) }: AddingOptions<Stored> = {},
  ): Promise<Answer | { data: Stored } | undefined> {
    const newIn = <One extends Entry>(entries: readonly One[]) =>
      entries.filter(({ id }) => before && !before.includes(id))

    async function findSent(entries: readonly Stored[]): Promise<Stored | undefined> {
      for (const entry of newIn(entries)) if (await isSent(entry)) return entry
      return undefined
    }

    async function askFirst() {
      // After a doubtful try, nothing is sent until the server has said what became of it.
      const entries = before ? ((await (fetchLast ?? fetchAlike)()) as readonly Stored[]) : []
      const proven = await findSent(entries).catch(() => undefined)
      const asking = (!before && ahead) || inBackground(fetchAlike)
      return {
        proven,
        earlier: proven ?? newIn(entries)[0],
        present: await Promise.race([asking, delay(PATIENCE)]).catch(() => undefined),
      }
    }

    const [mask, releaseBack] = [holdMask(), holdBack()]
    const { proven, earlier, present } = await askFirst()
      .finally(releaseBack)
      .finally(() => mask.release())

    if (earlier) {
      const found = earlier.title ? `（${earlier.title}）` : ''
      const content = `上次提交的内容可能已保存${found}，但不含之后的修改。是否再提交一份？`
      const button = await popup.ask({ title: '提示', content, confirmText: '再提交', cancelText: '不用了' })
      if (button === 'cancel' && proven) {
        before = undefined
        return { data: proven }
      }
      // Without a proof, what was typed stays until the user leaves it.
      if (button !== 'confirm') return undefined
    }
    if (!isOpen()) return undefined

    before = present?.map(({ id }) => id) ?? []
    fetchLast = fetchAlike
    try {
      const answer = await write({
        hasArrived: () => (present ? fetchAlike().then(findSent) : Promise.resolve(undefined)),
      })
      before = undefined
      return answer
    } catch (error) {
      if (isRefusal(error) || isUnsent(error)) before = undefined
      throw error
    }
  }
}

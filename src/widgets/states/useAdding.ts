import { delay, SECOND } from '@/lib'
import { isRefusal, type Arrival } from '@/server'
import { holdBack, holdMask, inBackground, onSuspend, useOwnPage } from '@/shell'
import { popup } from '@/store'

/** For a question whose answer is only wanted if that of the write is lost. */
const PATIENCE = 3 * SECOND

/**
 * For something new, which is stored once though an answer may be lost. The entry that the server has only since it was
 * sent is the user's own. If an earlier try turns out to have arrived, they are asked whether another is wanted.
 */
export function useAdding(name = 'stored before') {
  const { takeKept } = useOwnPage()
  /** The ids that the server had before the last try, while nobody knows what has become of that. */
  let before = takeKept(name) as string[] | undefined
  onSuspend(() => before && { [name]: before })

  /**
   * `fetchAlike` gives the entries that could be the new one, such as the user's own, or those with its name. `write` gets
   * what it takes along. Nothing where the user has not decided yet. Who has asked ahead what is there spares the user the
   * wait for that.
   */
  return async function add<Entry extends { id: string }, Answer>(
    fetchAlike: () => Promise<readonly Entry[]>,
    write: (arrival: Arrival<Entry>) => Promise<Answer>,
    ahead?: Promise<readonly Entry[]>,
  ): Promise<Answer | { data: Entry } | undefined> {
    const findNew = (entries?: readonly Entry[]) => before && entries?.find(({ id }) => !before?.includes(id))

    const mask = holdMask()
    const present = await Promise.race([
      // After a loss, only the newest answer tells of it.
      ((!before && ahead) || inBackground(fetchAlike)).catch(() => undefined),
      delay(PATIENCE).then(() => undefined),
    ]).finally(holdBack())
    mask.release()

    const earlier = findNew(present)
    if (earlier) {
      const content = '上次提交的内容已保存，但不含之后的修改。是否再提交一份？'
      const button = await popup.ask({ title: '提示', content, confirmText: '再提交', cancelText: '不用了' })
      if (button === 'cancel') before = undefined
      if (button !== 'confirm') return button && { data: earlier }
    }

    before = present?.map(({ id }) => id) ?? before
    try {
      const answer = await write({ hasArrived: async () => findNew(await fetchAlike()) })
      before = undefined
      return answer
    } catch (error) {
      if (isRefusal(error)) before = undefined
      throw error
    }
  }
}

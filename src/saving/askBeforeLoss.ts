import { onScopeDispose } from 'vue'
import { onBackPress, useOwnPage } from '@/shell'
import { goBack, isSure } from '@/store'

const LEAVING = Symbol('leaving')
const LOSS = '若选择放弃，已进行的修改将不会被保留。'
/** Whoever believed that a save under way is given up would enter the same again, and have it twice. */
const DOUBT = '正在提交，离开后仍可能提交成功，重新填写前请先核对。若未成功，已进行的修改将不会被保留。'

/** Makes Back ask before it drops what the user has entered. `useUnsaved` and `useForm` call this by themselves. */
export function askBeforeLoss(hasEntries: () => boolean): void {
  const { share, isSaving, mayLeaveUnasked } = useOwnPage()
  /** Several parts of a page may ask, but the user answers once for all of them. */
  const leaving = share(LEAVING, () => ({ isAgreed: false, parts: new Set<typeof hasEntries>() }))
  /** While a save is being sent, a second Back leaves without a question, since the first has warned the user. */
  const isAtRisk = () => !mayLeaveUnasked() && [...leaving.parts].some((part) => part())
  let question: AbortController | undefined

  leaving.parts.add(hasEntries)
  onScopeDispose(() => {
    leaving.parts.delete(hasEntries)
    // A save may close a sheet while the question lies over it. An answer would then close the page below, too.
    question?.abort()
  })

  async function ask(): Promise<void> {
    const closing = (question = new AbortController())
    const options = { title: '是否放弃本次操作', signal: closing.signal }
    if (!(await isSure(isSaving() ? DOUBT : LOSS, options)) || closing.signal.aborted) return
    leaving.isAgreed = true
    goBack()
    leaving.isAgreed = false
  }

  onBackPress(() => {
    if (leaving.isAgreed || !isAtRisk()) return false
    void ask()
    return true
  })
}

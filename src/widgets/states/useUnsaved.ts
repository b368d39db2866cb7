import { watch } from 'vue'
import { onBackPress, onSuspend, useOwnPage } from '@/shell'
import { isSure, useSessionStore } from '@/store'

const LEAVING = Symbol('leaving')
const KEPT = 'inputs'

/** Back asks before it drops what the user has entered. Forms of the engine do so by themselves. */
export function askBeforeLoss(hasEntries: () => boolean): void {
  const { share, isOpen, isSending } = useOwnPage()
  const session = useSessionStore()
  /** Several parts of a page may ask, but the user answers once for all of them. */
  const leaving = share(LEAVING, () => ({ isAgreed: false }))

  async function ask(): Promise<void> {
    const content = '若选择放弃，已进行的修改将不会被保留。'
    if (!(await isSure(content, { title: '是否放弃本次操作' })) || !isOpen()) return
    leaving.isAgreed = true
    session.goBack()
    leaving.isAgreed = false
  }

  onBackPress(() => {
    if (leaving.isAgreed || isSending() || !hasEntries()) return false
    void ask()
    return true
  })
}

/**
 * The same for a page with inputs of its own. `getDraft` gives what they hold, and nothing until that has been loaded.
 * Call `noteSaved` once the server has taken it. With `restore`, which one part of a page may give, a reload brings it
 * back, over what has been loaded.
 */
export function useUnsaved<Draft>(getDraft: () => Draft, restore?: (draft: NonNullable<Draft>) => unknown) {
  const textOfDraft = () => JSON.stringify(getDraft())
  let saved: string | undefined
  let kept = restore && useOwnPage().takeKept(KEPT)
  const noteSaved = () => void (saved = textOfDraft())

  function begin(): void {
    noteSaved()
    if (!kept || getDraft() === undefined) return
    restore?.(kept as NonNullable<Draft>)
    kept = undefined
  }

  begin()
  watch(() => getDraft() === undefined, begin, { flush: 'sync' })
  if (restore) onSuspend(() => (kept || textOfDraft() !== saved ? { [KEPT]: kept ?? getDraft() } : undefined))
  askBeforeLoss(() => textOfDraft() !== saved)
  return { noteSaved }
}

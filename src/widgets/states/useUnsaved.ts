import { watch } from 'vue'
import { mergeData, parseJson } from '@/lib'
import { holdBack, onBackPress, onSuspend, useOwnPage } from '@/shell'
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

interface KeptDraft<Draft> {
  loaded: Draft
  own: Draft
}

/**
 * The same for a page with inputs of its own. `getDraft` gives what they hold, and nothing until that has been loaded.
 * Call `noteSaved` once the server has taken it, and `takeNewer` before a save of what others may have changed too. With
 * `restore`, which one part of a page may give, a reload brings it back, over what has been loaded. For these two the
 * draft is a record, and for `takeNewer` it is the reactive one that the page edits.
 */
export function useUnsaved<Draft>(getDraft: () => Draft, restore?: (draft: NonNullable<Draft>) => unknown) {
  const { takeKept, isOpen } = useOwnPage()
  const textOfDraft = () => JSON.stringify(getDraft())
  /** What was loaded or saved last, as a text. */
  let saved: string | undefined
  let kept = restore && (takeKept(KEPT) as KeptDraft<Draft> | undefined)
  const noteSaved = () => void (saved = textOfDraft())
  const loaded = () => parseJson(saved ?? '') as Draft

  function begin(): void {
    noteSaved()
    const present = getDraft()
    if (!kept || present === undefined) return
    restore?.(mergeData({ ...kept, present }) as NonNullable<Draft>)
    kept = undefined
  }

  begin()
  watch(() => getDraft() === undefined, begin, { flush: 'sync' })
  if (restore) {
    onSuspend(() => {
      const draft = kept ?? (textOfDraft() !== saved && { loaded: loaded(), own: getDraft() })
      return draft ? { [KEPT]: draft } : undefined
    })
  }
  askBeforeLoss(() => textOfDraft() !== saved)

  /** Reads again what the draft was made of, and takes over what the user has not changed. False once they have left. */
  async function takeNewer(fetchPresent: () => Promise<NonNullable<Draft> & object>): Promise<boolean> {
    const present = await fetchPresent().finally(holdBack())
    if (!isOpen()) return false
    Object.assign(getDraft() as object, mergeData({ loaded: loaded(), own: getDraft(), present }))
    saved = JSON.stringify(present)
    return true
  }

  return { noteSaved, takeNewer }
}

import { watch } from 'vue'
import { mergeData, parseJson, type Versions } from '@/lib'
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
 * draft is a record, and for `takeNewer` it is the reactive one that the page edits. `merge` is for one whose parts only
 * make sense together, or have other keys than an `id`.
 */
export function useUnsaved<Draft>(
  getDraft: () => Draft,
  restore?: (draft: NonNullable<Draft>) => unknown,
  merge: (versions: Versions<NonNullable<Draft>>) => NonNullable<Draft> = (versions) => mergeData(versions),
) {
  const { takeKept, isOpen } = useOwnPage()
  const textOfDraft = () => JSON.stringify(getDraft())
  /** What was loaded or saved last, as a text. */
  let saved: string | undefined
  let kept = restore && (takeKept(KEPT) as KeptDraft<NonNullable<Draft>> | undefined)
  const noteSaved = () => void (saved = textOfDraft())
  const loaded = () => parseJson(saved ?? '') as NonNullable<Draft>

  function begin(): void {
    noteSaved()
    const present = getDraft()
    if (!kept || present == null) return
    restore?.(merge({ ...kept, present }))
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

  /**
   * Reads again what the draft was made of, and takes over what the user has not changed. False once they have left, or
   * where `fetchPresent` has told them that there is nothing left to be saved.
   */
  async function takeNewer(fetchPresent: () => Promise<NonNullable<Draft> | undefined>): Promise<boolean> {
    const [present, own] = [await fetchPresent().finally(holdBack()), getDraft()]
    if (!isOpen() || present === undefined || own == null) return false
    Object.assign(own, merge({ loaded: loaded(), own, present }))
    saved = JSON.stringify(present)
    return true
  }

  return { noteSaved, takeNewer }
}

import { getCurrentScope, watch } from 'vue'
import { deepCloneByJSON, isSameData } from '@/lib'
import { isStored, mergeData, type KeyOf } from './merging'
import { keepPageOpen, onSuspend, useOwnPage } from '@/shell'
import { askBeforeLoss } from './askBeforeLoss'

/** Earlier versions of the draft. */
interface Known<Draft> {
  /** As the server has it: read, or saved last. */
  loaded: Draft
  /** As the draft was sent last, if no answer has come. It may have arrived all the same. */
  sent?: Draft
}

interface UnsavedOptions<Draft> {
  /** Puts a kept draft back into the page, if that takes more than to assign its values. */
  restore?: (draft: NonNullable<Draft>) => unknown
  /** Tells the entries of the draft's lists apart, if not by their `id`. */
  keyOf?: KeyOf
  /** Gives the part of the draft that is sent, if not all of it. */
  toForm?: (draft: NonNullable<Draft>) => unknown
  /** Passwords and codes, which are never written down. */
  secrets?: readonly (keyof NonNullable<Draft>)[]
  /** Tells several drafts of one page apart. */
  name?: string
}

/** A change that the user has taken back counts as well, if the server may have it. */
const isEdited = <Draft>({ loaded, sent = loaded, own }: Known<Draft> & { own: Draft }) =>
  !isSameData(loaded, own) || !isSameData(sent, own)

/**
 * Guards the inputs of a page: Back asks before they are lost, and after a reload they come back. `getDraft` gives the
 * reactive record that the inputs edit, or undefined while the page loads. Call `noteSaved` after a save, and `prepareSave`
 * before one if others may have changed the record, too.
 */
export function useUnsaved<Draft>(
  getDraft: () => Draft,
  {
    restore = (draft) => Object.assign(getDraft() as object, draft),
    keyOf,
    toForm,
    secrets = [],
    name = 'inputs',
  }: UnsavedOptions<Draft> = {},
) {
  type Present = NonNullable<Draft>
  const { takeKept, isOpen } = useOwnPage()
  /** The inputs may stand in a sheet, which closes while its page stays open. */
  const scope = getCurrentScope()
  let known: Known<Draft>
  let kept = takeKept(name) as (Known<Present> & { own: Present }) | undefined

  /** What the inputs hold now counts as saved. */
  const noteSaved = () => void (known = { loaded: deepCloneByJSON(getDraft()) })

  /** Merges what others have saved. If the last save has arrived without an answer, it counts as loaded. */
  function mergePresent(present: Present, own: Present, { loaded, sent = loaded }: Known<Present>): Present {
    const hasArrived = isStored({ loaded, own: sent, present }, keyOf, toForm)
    return mergeData({ loaded: hasArrived ? sent : loaded, own, present }, keyOf)
  }

  function begin(): void {
    noteSaved()
    const present = getDraft()
    if (!kept || present == null) return
    restore(mergePresent(present, kept.own, kept))
    // The last save may still arrive.
    known.sent = kept.sent
    kept = undefined
  }

  function keep(): typeof kept {
    const isSecret = (key: string) => secrets.includes(key as keyof Present)
    const text = JSON.stringify({ ...known, own: getDraft() }, (key, value: unknown) =>
      isSecret(key) ? undefined : value,
    )
    const draft = JSON.parse(text) as NonNullable<typeof kept>
    return isEdited(draft) ? draft : undefined
  }

  begin()
  watch(() => getDraft() === undefined, begin, { flush: 'sync' })
  onSuspend(() => {
    const draft = kept ?? keep()
    return draft && { [name]: draft }
  })
  // A page that has not loaded yet does not show the kept draft, but Back would lose it.
  askBeforeLoss(() => kept !== undefined || isEdited({ ...known, own: getDraft() }))

  /**
   * Reads the record again and merges into the draft what others have saved since. False if there is nothing to save any
   * more: the user has left, or `fetchPresent` gives nothing because the record is gone.
   */
  async function prepareSave(fetchPresent: () => Promise<Present | undefined>): Promise<boolean> {
    const [present, own] = [await keepPageOpen(fetchPresent), getDraft()]
    if (!isOpen() || scope?.active === false || present === undefined || own == null) return false
    Object.assign(own, mergePresent(present, own, known as Known<Present>))
    known = deepCloneByJSON({ loaded: present, sent: own })
    return true
  }

  return { noteSaved, prepareSave }
}

import { getCurrentScope, watch } from 'vue'
import { deepCloneByJSON, isSameData } from '@/lib'
import { isStored, mergeData, type KeyOf, type Versions } from './merging'
import type { Arrival } from '@/server'
import { holdBack, onSuspend, useOwnPage } from '@/shell'
import { askBeforeLoss } from './askBeforeLoss'

interface Known<Draft> {
  /** As it was loaded or saved last. */
  loaded: Draft
  /** As it was sent last. That may have arrived, though nobody has said so. */
  sent?: Draft
}

interface UnsavedOptions<Draft> {
  /** For a draft that is not the very record that the page edits. */
  restore?: (draft: NonNullable<Draft>) => unknown
  /** What tells the entries of its lists apart, if not their `id`. */
  keyOf?: KeyOf
  /** For one whose parts only make sense together. */
  merge?: (versions: Versions<NonNullable<Draft>>) => NonNullable<Draft>
  /** For one that holds more than is sent. */
  toForm?: (draft: NonNullable<Draft>) => unknown
  /** What the device never stores: passwords and codes. */
  secrets?: readonly (keyof NonNullable<Draft>)[]
  /** Tells a part from the others of its page. */
  name?: string
}

/** Also where a change that may have arrived was taken back. */
const isEdited = <Draft>({ loaded, sent = loaded, own }: Known<Draft> & { own: Draft }) =>
  !isSameData(loaded, own) || !isSameData(sent, own)

/**
 * For a page with inputs of its own: Back asks, and a reload brings them back over what has been loaded. `getDraft` gives
 * the reactive record that they edit, and nothing until that has been loaded. Call `noteSaved` once the server has taken it,
 * and `prepareSave` before a save of what others may have changed too.
 */
export function useUnsaved<Draft>(
  getDraft: () => Draft,
  {
    restore = (draft) => Object.assign(getDraft() as object, draft),
    keyOf,
    merge = (versions) => mergeData(versions, keyOf),
    toForm,
    secrets = [],
    name = 'inputs',
  }: UnsavedOptions<Draft> = {},
) {
  type Present = NonNullable<Draft>
  const { takeKept, isOpen } = useOwnPage()
  /** A sheet may close above its page. */
  const scope = getCurrentScope()
  let known: Known<Draft>
  let kept = takeKept(name) as (Known<Present> & { own: Present }) | undefined

  const noteSaved = () => void (known = { loaded: deepCloneByJSON(getDraft()) })

  /** What has been sent counts as loaded once it is there. */
  const mergePresent = (present: Present, own: Present, { loaded, sent = loaded }: Known<Present>) =>
    merge({ loaded: isStored({ loaded, own: sent, present }, merge, toForm) ? sent : loaded, own, present })

  function begin(): void {
    noteSaved()
    const present = getDraft()
    if (!kept || present == null) return
    restore(mergePresent(present, kept.own, kept))
    // It may still arrive.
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
  // A page that has not loaded yet shows nothing of what a reload has kept.
  askBeforeLoss(() => kept !== undefined || isEdited({ ...known, own: getDraft() }))

  /**
   * Reads again what the draft was made of, and takes over what the user has not changed. Gives what the write takes along,
   * so that it can be looked for if its answer is lost; nothing once they have left, or where `fetchPresent` gives nothing,
   * since there is nothing left to be saved.
   */
  async function prepareSave(fetchPresent: () => Promise<Present | undefined>): Promise<Arrival | undefined> {
    const [present, own] = [await fetchPresent().finally(holdBack()), getDraft()]
    if (!isOpen() || scope?.active === false || present === undefined || own == null) return undefined
    Object.assign(own, mergePresent(present, own, known as Known<Present>))
    const sending = deepCloneByJSON({ loaded: present, own })
    known = { loaded: sending.loaded, sent: sending.own }
    return {
      async hasArrived() {
        const now = await fetchPresent()
        return now !== undefined && isStored({ ...sending, present: now }, merge, toForm)
      },
    }
  }

  return { noteSaved, prepareSave }
}

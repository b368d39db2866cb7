import { watch } from 'vue'
import { baseData, deepCloneByJSON, isSameData, mergeData, parseJson } from '@/lib'
import type { KeyOf, Versions } from '@/lib'
import { holdBack, onSuspend, useOwnPage } from '@/shell'
import { askBeforeLoss } from './askBeforeLoss'

interface KeptDraft<Draft> extends Pick<Versions<Draft>, 'loaded' | 'own'> {
  /** As it went into the last save, which may have arrived without an answer. */
  sent?: Draft
}

/** What was sent without an answer may be there, so that taking it back is a change too. */
const isChanged = ({ loaded, own, sent = own }: KeptDraft<unknown>) =>
  !isSameData(loaded, own) || !isSameData(sent, own)

interface UnsavedOptions<Draft> {
  /** For a draft that is not the very record that the page edits. */
  restore?: (draft: NonNullable<Draft>) => unknown
  /** What tells the entries of its lists apart, if not their `id`. */
  keyOf?: KeyOf
  /** For one whose parts only make sense together. */
  merge?: (versions: Versions<NonNullable<Draft>>) => NonNullable<Draft>
  /** What the device never stores: passwords and codes. */
  secrets?: readonly (keyof NonNullable<Draft>)[]
  /** Tells a part from the others of its page. */
  name?: string
}

/**
 * For a page with inputs of its own: Back asks, and a reload brings them back over what has been loaded. `getDraft` gives
 * the reactive record that they edit, and nothing until that has been loaded. Call `noteSaved` once the server has taken it,
 * and `takeNewer` before a save of what others may have changed too.
 */
export function useUnsaved<Draft>(
  getDraft: () => Draft,
  {
    restore = (draft) => Object.assign(getDraft() as object, draft),
    keyOf,
    merge = (versions) => mergeData(versions, keyOf),
    secrets = [],
    name = 'inputs',
  }: UnsavedOptions<Draft> = {},
) {
  const { takeKept, isOpen } = useOwnPage()
  const textOfDraft = () => JSON.stringify(getDraft())
  /** What was loaded or saved last, as a text. */
  let saved: string | undefined
  let kept = takeKept(name) as KeptDraft<NonNullable<Draft>> | undefined
  const loaded = () => parseJson(saved ?? '') as NonNullable<Draft>
  let sent: NonNullable<Draft> | undefined

  function noteSaved(): void {
    saved = textOfDraft()
    sent = undefined
  }

  function bringTogether(
    { loaded, own, sent }: KeptDraft<NonNullable<Draft>>,
    present: NonNullable<Draft>,
  ): NonNullable<Draft> {
    const known = sent ? baseData({ loaded, own: sent, present }, keyOf) : loaded
    return merge({ loaded: known, own, present })
  }

  function begin(): void {
    noteSaved()
    const present = getDraft()
    if (!kept || present == null) return
    // A slow server may still take it.
    sent = kept.sent && deepCloneByJSON(merge({ loaded: kept.loaded, own: kept.sent, present }))
    restore(bringTogether(kept, present))
    kept = undefined
  }

  function keep(): KeptDraft<unknown> | undefined {
    const withoutSecrets = (draft?: Draft): unknown =>
      parseJson(
        JSON.stringify(draft, (key, value: unknown) => (secrets.includes(key as never) ? undefined : value)),
      )
    const draft = {
      loaded: withoutSecrets(loaded()),
      own: withoutSecrets(getDraft()),
      sent: withoutSecrets(sent),
    }
    return isChanged(draft) ? draft : undefined
  }

  begin()
  watch(() => getDraft() === undefined, begin, { flush: 'sync' })
  onSuspend(() => {
    const draft = kept ?? keep()
    return draft && { [name]: draft }
  })
  askBeforeLoss(() => isChanged({ loaded: loaded(), own: getDraft(), sent }))

  /**
   * Reads again what the draft was made of, and takes over what the user has not changed. False once they have left, or
   * where `fetchPresent` has told them that there is nothing left to be saved. It gets what went into the last save.
   */
  async function takeNewer(
    fetchPresent: (sent?: NonNullable<Draft>) => Promise<NonNullable<Draft> | undefined>,
  ): Promise<boolean> {
    const [present, own] = [await fetchPresent(sent).finally(holdBack()), getDraft()]
    if (!isOpen() || present === undefined || own == null) return false
    Object.assign(own, bringTogether({ loaded: loaded(), own, sent }, present))
    saved = JSON.stringify(present)
    sent = deepCloneByJSON(own)
    return true
  }

  return { noteSaved, takeNewer }
}

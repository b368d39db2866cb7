import { getCurrentScope, watch } from 'vue'
import { hasDataArrived, isSameData, mergeData, parseJson } from '@/lib'
import type { KeyOf, Versions } from '@/lib'
import type { Arrival } from '@/server'
import { holdBack, onSuspend, useOwnPage } from '@/shell'
import { askBeforeLoss } from './askBeforeLoss'

type KeptDraft<Draft> = Pick<Versions<Draft>, 'loaded' | 'own'>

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
  /** A sheet may close above its page. */
  const scope = getCurrentScope()
  const textOfDraft = () => JSON.stringify(getDraft())
  /** What was loaded or saved last, as a text. */
  let saved: string | undefined
  let kept = takeKept(name) as KeptDraft<NonNullable<Draft>> | undefined
  const loaded = () => parseJson(saved ?? '') as NonNullable<Draft>

  const noteSaved = () => void (saved = textOfDraft())

  function begin(): void {
    noteSaved()
    const present = getDraft()
    if (!kept || present == null) return
    restore(merge({ ...kept, present }))
    kept = undefined
  }

  function keep(): KeptDraft<unknown> | undefined {
    const withoutSecrets = (draft?: Draft): unknown =>
      parseJson(
        JSON.stringify(draft, (key, value: unknown) => (secrets.includes(key as never) ? undefined : value)),
      )
    const versions = { loaded: withoutSecrets(loaded()), own: withoutSecrets(getDraft()) }
    return isSameData(versions.loaded, versions.own) ? undefined : versions
  }

  begin()
  watch(() => getDraft() === undefined, begin, { flush: 'sync' })
  onSuspend(() => {
    const draft = kept ?? keep()
    return draft && { [name]: draft }
  })
  askBeforeLoss(() => textOfDraft() !== saved)

  /**
   * Reads again what the draft was made of, and takes over what the user has not changed. Gives what the write takes along,
   * so that it can be looked for if its answer is lost; nothing once they have left, or where `fetchPresent` has told them
   * that there is nothing left to be saved.
   */
  async function takeNewer(
    fetchPresent: () => Promise<NonNullable<Draft> | undefined>,
  ): Promise<Arrival | undefined> {
    const [before, own] = [await fetchPresent().finally(holdBack()), getDraft()]
    if (!isOpen() || scope?.active === false || before === undefined || own == null) return undefined
    Object.assign(own, merge({ loaded: loaded(), own, present: before }))
    saved = JSON.stringify(before)
    return {
      async hasArrived() {
        const present = await fetchPresent()
        return present !== undefined && hasDataArrived({ loaded: before, own, present }, keyOf)
      },
    }
  }

  return { noteSaved, takeNewer }
}

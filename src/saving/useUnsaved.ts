import { watch } from 'vue'
import { isSameData } from '@/lib'
import { keepPageOpen, useOwnPage } from '@/shell'
import { askBeforeLoss } from './askBeforeLoss'
import { isStored, mergeData, type KeyOf, type Versions } from './merging'
import { useVersions } from './useVersions'

interface UnsavedOptions<Draft> {
  /** Puts a kept draft back into the page, if that takes more than to assign its values. */
  restore?: (draft: NonNullable<Draft>) => unknown
  /** Tells the entries of the draft's lists apart, if not by their `id`. */
  keyOf?: KeyOf
  /** Gives the part of the draft that is sent, if not all of it. */
  toForm?: (draft: NonNullable<Draft>) => unknown
  /** Passwords and codes, which are never written down. */
  secrets?: readonly (keyof NonNullable<Draft> & string)[]
  /** Tells several drafts of one page apart. */
  name?: string
}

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
    secrets,
    name = 'inputs',
  }: UnsavedOptions<Draft> = {},
) {
  type Present = NonNullable<Draft>
  const { isOpen } = useOwnPage()
  const versions = useVersions<Draft | undefined>({
    name,
    secrets,
    getOwn: getDraft,
    // A change that the user has taken back counts as well, if the server may have it.
    isEdited: ({ loaded, own, sent = loaded }) =>
      own !== undefined && !(isSameData(loaded, own) && isSameData(sent, own)),
    isStored: (all) => isStored(all as Versions<Present>, keyOf, toForm),
    merge: (all) => mergeData(all, keyOf),
  })
  askBeforeLoss(versions.isEdited)

  function takeLoaded(): void {
    const present = getDraft()
    if (present === undefined) return
    const own = versions.takeKeptOwn()
    if (own === undefined) versions.noteSaved()
    else restore(versions.mergePresent(present, own) as Present)
  }
  takeLoaded()
  watch(() => getDraft() === undefined, takeLoaded, { flush: 'sync' })

  /**
   * Reads the record again and merges into the draft what others have saved since. False if there is nothing to save any
   * more: the user has left, or `fetchPresent` gives nothing because the record is gone.
   */
  async function prepareSave(fetchPresent: () => Promise<Present | undefined>): Promise<boolean> {
    const present = await keepPageOpen(fetchPresent)
    const own = getDraft()
    if (!isOpen() || present === undefined || own == null) return false
    Object.assign(own, versions.mergePresent(present))
    versions.noteSending()
    return true
  }

  return { noteSaved: versions.noteSaved, prepareSave }
}

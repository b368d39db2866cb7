import type { Ref } from 'vue'
import { deepCloneByJSON } from '@/lib'
import { useVersions } from '@/saving'
import type { FieldChange, FormField } from '@/server'
import { untouch } from './model/cell'
import { comparisonFields } from './model/comparisonFields'
import { areStored, hasEntries, mergeFields } from './model/mergeFields'

/** The versions of a form's fields, and what of their changes goes into the record's edit log. */
export function useFieldVersions(fields: Ref<FormField[]>) {
  const versions = useVersions({
    name: 'form',
    getOwn: () => fields.value,
    isEdited: ({ loaded, own, sent = loaded }) => hasEntries(own, loaded) || hasEntries(own, sent),
    isStored: areStored,
    merge(all) {
      const merged = mergeFields(all)
      // A field that others have changed is another object now. They have logged their changes themselves. If nobody has changed
      // any, `logged` stays: it may hold values from a photo.
      if (merged.some((field, index) => field !== all.own[index])) logged = deepCloneByJSON(all.present)
      return merged
    },
  })

  /** The fields as the edit log knows them. A save adds to the log what differs from these. */
  let logged = versions.getLoaded()
  /** What has been changed by saves that have arrived without an answer. The next save tells the log. */
  let unlogged: FieldChange[] = []

  return {
    ...versions,
    mergePresent(present: FormField[]) {
      if (versions.hasArrived(present)) {
        unlogged.push(...comparisonFields(logged, versions.getSent()))
        logged = deepCloneByJSON(present)
      }
      return versions.mergePresent(present)
    },
    noteSaved() {
      fields.value.forEach(untouch)
      versions.noteSaved()
      logged = versions.getLoaded()
      unlogged = []
    },
    getChanges: () => [...unlogged, ...comparisonFields(logged, fields.value)],
    /** For values that were filled in from a photo: only what changes from now on goes into the edit log. */
    restartChanges: () => void (logged = deepCloneByJSON(fields.value)),
  }
}

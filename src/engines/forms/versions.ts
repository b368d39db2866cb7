// The versions of a form's fields that a save compares, under the names of `saving/README.md`. `own` is what the form shows.
import type { Ref } from 'vue'
import { deepCloneByJSON } from '@/lib'
import { isRefusal, type FormField } from '@/server'
import { keepsOwnIn } from './keepsOwnIn'
import { touch } from './model/cell'
import { comparisonFields } from './model/comparisonFields'
import { areStored, mergeFields } from './model/mergeFields'
import { pairUp, pairUpBase, type FormBase } from './useFormDraft'

export function createVersions(own: Ref<FormField[]>) {
  let base: FormBase = { loaded: [] }

  /** Takes the versions from before a reload, if there is such a `draft`. */
  function begin(loaded: FormField[], draft?: FormBase): void {
    base = { loaded: draft?.loaded ?? deepCloneByJSON(loaded), logged: draft?.logged, sent: draft?.sent }
  }

  /**
   * Merges what others have saved since. Asks the user once whose changes stand, if both have changed the same value. Gives
   * nothing if that question closes unanswered.
   */
  async function merge(present: FormField[]) {
    // A merge goes field by field, and somebody may have changed the definition of the form since.
    base = pairUpBase(base, present)
    const { loaded, logged = loaded, sent = [] } = base
    // If the last save has arrived though its answer was lost, it counts as loaded. But the record's edit log has not heard
    // of it, so the log goes on comparing with the older version.
    if (areStored({ loaded, own: sent, present })) base = { loaded: sent, logged, sent }
    const versions = { loaded: base.loaded, own: pairUp(own.value, present), present }
    const wasSent = base.sent !== undefined
    const { clashes } = mergeFields(versions, false, wasSent)
    const keepsOwn = clashes.length > 0 && (await keepsOwnIn(clashes))
    if (keepsOwn === undefined) return undefined
    const { fields: merged } = mergeFields(versions, keepsOwn, wasSent)
    // `mergeFields` merges the rows of a table only if the user has changed it, so all fields are marked as changed.
    base.logged?.forEach(touch)
    const forLog = base.logged && mergeFields({ ...versions, own: base.logged }, false, wasSent).fields
    base = deepCloneByJSON({ ...base, loaded: present, logged: forLog })
    return { merged, isAgreed: clashes.length === 0 }
  }

  /** Keeps and gives a copy of what is being sent, since it may arrive even if the `answer` is lost. */
  function noteSending(answer: Promise<unknown>): FormField[] {
    const sent = deepCloneByJSON(own.value)
    base.sent = sent
    answer.catch((error: unknown) => isRefusal(error) && (base.sent = undefined))
    return sent
  }

  return {
    getBase: () => base,
    begin,
    merge,
    noteSending,
    noteSaved: () => void (base.sent = undefined),
    /** Whether the server's `present` fields have the changes that were sent last. Undefined if no field was changed. */
    areStored(present: FormField[]): boolean | undefined {
      const { loaded, sent = [] } = pairUpBase(base, present)
      return areStored({ loaded, own: sent, present })
    },
    getChanges: () => comparisonFields(base.logged ?? base.loaded, own.value),
    restartChanges: () => void (base.logged = deepCloneByJSON(own.value)),
  }
}

export type FormVersions = ReturnType<typeof createVersions>

import type { Ref } from 'vue'
import { deepCloneByJSON, takeFirst } from '@/lib'
import { askBeforeLoss } from '@/saving'
import type { FormField } from '@/server'
import { onSuspend, useOwnPage } from '@/shell'
import { Cell, touch } from './model/cell'
import { heldFileIds } from './model/files'
import { catchUpAll } from './useFormScript'

/** Earlier versions of a form's fields, with which the present ones are compared. */
export interface FormBase {
  /** The fields without the user's changes: as last read from the server, or as given. Empty for a blank new record. */
  loaded: FormField[]
  /** What the edit log compares with, if not `loaded`: a photo has filled fields, or a save has not been logged yet. */
  logged?: FormField[]
  /** The fields as they were last sent, if no answer has come. They may have arrived all the same. */
  sent?: FormField[]
}

export interface FormDraft extends FormBase {
  own: FormField[]
  ownFiles: string[]
}

/** A draft as it is written down. These names must stay: a phone may still hold a draft from before an update. */
interface KeptDraft extends Omit<FormDraft, 'own' | 'loaded' | 'logged'> {
  fields: FormField[]
  origin: FormField[]
  sourced?: FormField[]
  touched: boolean[]
}

const PREFIX = 'form '
const idsOf = (fields: readonly FormField[]) => fields.map(({ id }) => id)
const nameFor = (fields: readonly FormField[]) => PREFIX + idsOf(fields).join()

/** Puts the `kept` fields in the order of the `fresh` ones, and adds copies of new ones. Captions may share an id. */
export function pairUp(kept: readonly FormField[], fresh: readonly FormField[]): FormField[] {
  const left = [...kept]
  return fresh.map(
    (field) =>
      takeFirst(left, ({ id, element }) => id === field.id && element === field.element) ??
      deepCloneByJSON(field),
  )
}

/** Puts each of the earlier versions in the order of the `fresh` fields. */
export const pairUpBase = ({ loaded, logged, sent }: FormBase, fresh: readonly FormField[]): FormBase => ({
  // For a blank new record, nothing was loaded. `pairUp` would put the fresh fields here.
  loaded: loaded.length > 0 ? pairUp(loaded, fresh) : [],
  logged: logged && pairUp(logged, fresh),
  sent: sent && pairUp(sent, fresh),
})

/**
 * Keeps the user's entries when the page is reloaded, or when the phone ends the app while its camera is open. Gives the
 * function that takes the kept draft back.
 */
export function useFormDraft(fields: Ref<FormField[]>, getRest: () => Omit<FormDraft, 'own'>) {
  const { takeKept, getKeptNames } = useOwnPage()

  onSuspend(() => {
    catchUpAll()
    const touched = fields.value.map((field) => new Cell(field).isTouched)
    if (!touched.includes(true)) return undefined
    const { loaded: origin, logged: sourced, ...rest } = getRest()
    const draft: KeptDraft = { fields: fields.value, origin, sourced, ...rest, touched }
    return { [nameFor(fields.value)]: draft }
  })

  // While the form has not loaded, its draft does not show. Back asks all the same, since the draft would be lost.
  askBeforeLoss(() => fields.value.length === 0 && getKeptNames().some((name) => name.startsWith(PREFIX)))

  /** Finds the draft of this form, which may have got other fields since. Another form of the page shares few or none. */
  function findName(fresh: readonly FormField[]): string {
    const names = getKeptNames()
    const ids = idsOf(fresh)
    function isAlike(name: string): boolean {
      const kept = name.slice(PREFIX.length).split(',')
      return name.startsWith(PREFIX) && kept.filter((id) => ids.includes(id)).length > ids.length / 2
    }
    return names.find((name) => name === nameFor(fresh)) ?? names.find(isAlike) ?? ''
  }

  /** Gives the draft for these fields, if there is one that has not been taken yet. */
  return function takeDraft(fresh: readonly FormField[]): FormDraft | undefined {
    const draft = takeKept(findName(fresh)) as KeptDraft | undefined
    if (!draft) return undefined
    const { fields: own, origin: loaded, sourced: logged, sent, ownFiles, touched, ...rest } = draft
    own.forEach((field, index) => touched[index] && touch(field))
    // A save from before the app ended may have arrived. Its files then belong to a record, and must not be deleted.
    const sentFiles = heldFileIds(sent ?? [])
    return {
      ...pairUpBase({ loaded, logged, sent }, fresh),
      own: pairUp(own, fresh),
      ownFiles: ownFiles.filter((id) => !sentFiles.includes(id)),
      ...rest,
    }
  }
}

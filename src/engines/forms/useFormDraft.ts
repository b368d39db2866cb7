// What the user has entered comes back after a reload, or after a phone has ended the app behind its camera.
import type { Ref } from 'vue'
import { deepCloneByJSON, takeFirst } from '@/lib'
import { askBeforeLoss } from '@/saving'
import type { FormField } from '@/server'
import { onSuspend, useOwnPage } from '@/shell'
import { Cell, touch } from './model/cell'
import { heldFileIds } from './model/files'

/** Earlier versions of a form's fields. */
export interface FormBase {
  /** What the user's changes count from: as they were loaded, or as they were sent, if that has arrived. None for a new record. */
  loaded: FormField[]
  /** What those for the edit log count from, if it is another: a photo has been read into them, or no log has heard of a save. */
  sourced?: FormField[]
  /** What was sent last, and may have arrived though nobody has said so. */
  sent?: FormField[]
}

interface DraftRest extends FormBase {
  ownFiles: string[]
  /** Where the user was: which cell showed, counting those of rows, and how far down. Earlier versions kept none. */
  place?: { index: number; top: number }
}

export interface FormDraft extends DraftRest {
  own: FormField[]
}

/** As it is written down. A phone may still hold one from before an update, so the names stay. */
interface KeptDraft extends Omit<DraftRest, 'loaded'> {
  fields: FormField[]
  origin: FormField[]
  touched: boolean[]
}

const PREFIX = 'form '
const idsOf = (fields: readonly FormField[]) => fields.map(({ id }) => id)
const nameFor = (fields: readonly FormField[]) => PREFIX + idsOf(fields).join()

/** The fields of a draft in the order that they have by now. One that is new is as it comes. Captions may share an id. */
function pairUp(kept: readonly FormField[], fresh: readonly FormField[]): FormField[] {
  const left = [...kept]
  return fresh.map(
    (field) =>
      takeFirst(left, ({ id, element }) => id === field.id && element === field.element) ??
      deepCloneByJSON(field),
  )
}

export function useFormDraft(fields: Ref<FormField[]>, getRest: () => DraftRest) {
  const { takeKept, getKeptNames } = useOwnPage()

  onSuspend(() => {
    const touched = fields.value.map((field) => new Cell(field).isTouched)
    if (!touched.includes(true)) return undefined
    const { loaded: origin, ...rest } = getRest()
    const draft: KeptDraft = { fields: fields.value, origin, ...rest, touched }
    return { [nameFor(fields.value)]: draft }
  })

  // A form that has not loaded yet shows nothing of its draft.
  askBeforeLoss(() => fields.value.length === 0 && getKeptNames().some((name) => name.startsWith(PREFIX)))

  /** The form may have got other fields meanwhile. Another form of the page shares few or none. */
  function findName(fresh: readonly FormField[]): string {
    const names = getKeptNames()
    const ids = idsOf(fresh)
    function isAlike(name: string): boolean {
      const kept = name.slice(PREFIX.length).split(',')
      return name.startsWith(PREFIX) && kept.filter((id) => ids.includes(id)).length > ids.length / 2
    }
    return names.find((name) => name === nameFor(fresh)) ?? names.find(isAlike) ?? ''
  }

  /** The draft for these fields, if there is one that has not been taken yet. */
  return function takeDraft(fresh: readonly FormField[]): FormDraft | undefined {
    const draft = takeKept(findName(fresh)) as KeptDraft | undefined
    if (!draft) return undefined
    const { fields: own, origin, sourced, sent, ownFiles, touched, place } = draft
    own.forEach((field, index) => touched[index] && touch(field))
    // What the app has sent before it ended may have arrived, with a record of its own.
    const sentFiles = heldFileIds(sent ?? [])
    return {
      own: pairUp(own, fresh),
      // A new record has none.
      loaded: origin.length > 0 ? pairUp(origin, fresh) : [],
      sourced: sourced && pairUp(sourced, fresh),
      sent: sent && pairUp(sent, fresh),
      ownFiles: ownFiles.filter((id) => !sentFiles.includes(id)),
      place,
    }
  }
}

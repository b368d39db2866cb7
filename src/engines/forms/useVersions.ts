// The versions of a form's fields that a save compares, under the names of `saving/README.md`. `own` is what the form shows.
import type { Ref } from 'vue'
import { deepCloneByJSON, textOf } from '@/lib'
import { askBeforeLoss } from '@/saving'
import { isRefusal, type FieldChange, type FormField } from '@/server'
import { onSuspend, useOwnPage } from '@/shell'
import { Cell, touch } from './model/cell'
import { comparisonFields } from './model/comparisonFields'
import { areStored, mergeFields } from './model/mergeFields'

/** What outlives a reload. */
interface Draft {
  loaded: FormField[]
  own: FormField[]
  sent?: FormField[]
  /** Which of the `own` fields the user has changed. */
  touched: boolean[]
}

const NAME = 'form'

export function useVersions(own: Ref<FormField[]>) {
  const { takeKept } = useOwnPage()
  let loaded: FormField[] = []
  let sent: FormField[] | undefined
  /** The changes of a save whose answer was lost. The record's edit log has not heard of them. */
  let unlogged: FieldChange[] = []
  /** All fields right after a photo has filled some of them. The edit log compares with these. */
  let afterPhoto: FormField[] | undefined
  let kept = takeKept(NAME) as Draft | undefined

  onSuspend(() => {
    if (kept) return { [NAME]: kept }
    const touched = own.value.map((field) => new Cell(field).isTouched)
    if (!touched.includes(true)) return undefined
    return { [NAME]: { loaded, own: own.value, sent, touched } satisfies Draft }
  })

  // A form that has not loaded yet does not show the kept draft, but Back would lose it.
  askBeforeLoss(() => kept !== undefined)

  /** Begins with `fresh` fields. Once after a reload, gives them with the entries that the user had made before. */
  function begin(fresh: readonly FormField[]): FormField[] | undefined {
    const draft = kept
    kept = undefined
    loaded = draft?.loaded ?? deepCloneByJSON([...fresh])
    sent = draft?.sent
    unlogged = []
    afterPhoto = undefined
    draft?.own.forEach((field, index) => draft.touched[index] && touch(field))
    // Nobody else has changed a value here. But the form may have got other fields since, and the draft gets them, too.
    return draft && mergeFields({ loaded: fresh, own: draft.own, present: fresh }).fields
  }

  const changesIn = (fields: readonly FormField[]) => comparisonFields(afterPhoto ?? loaded, fields)

  /** Merges what others have saved since. */
  function merge(present: FormField[]) {
    // If the last save has arrived though its answer was lost, it counts as loaded.
    if (sent && areStored({ loaded, own: sent, present })) {
      unlogged.push(...changesIn(sent))
      loaded = sent
      afterPhoto = undefined
    }
    const merged = mergeFields({ loaded, own: own.value, present })
    loaded = deepCloneByJSON(present)
    return merged
  }

  /** Keeps a copy of what is being sent, since it may arrive even if the `answer` is lost. */
  function noteSending(answer: Promise<unknown>): void {
    sent = deepCloneByJSON(own.value)
    answer.catch((error: unknown) => isRefusal(error) && (sent = undefined))
  }

  return {
    begin,
    merge,
    noteSending,
    noteSaved: () => void (sent = undefined),
    /** Whether the server's `present` fields have the changes that were sent last. Undefined if no field was changed. */
    areStored: (present: FormField[]) => areStored({ loaded, own: sent ?? [], present }),
    getLoaded: () => loaded,
    isAsLoaded: ({ field, text }: Cell) =>
      loaded.some(({ id, value }) => id === field.id && textOf(value) === text),
    /** For the edit log. */
    getChanges: () => [...unlogged, ...changesIn(own.value)],
    /** For values that were filled in from a photo: only what changes from now on goes into the edit log. */
    restartChanges: () => void (afterPhoto = deepCloneByJSON(own.value)),
  }
}

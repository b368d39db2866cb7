// What the user has entered comes back after a reload, or after a phone has ended the app behind its camera.
import type { Ref } from 'vue'
import type { FormField } from '@/server'
import { onSuspend, useOwnPage } from '@/shell'
import { Cell, touch } from './model/cell'

export interface FormDraft {
  fields: FormField[]
  /** The fields as they were loaded. */
  origin: FormField[]
  ownFiles: string[]
  /** Where the user was: which cell showed, counting those of rows, and how far down. Earlier versions kept none. */
  place?: { index: number; top: number }
}

interface KeptDraft extends FormDraft {
  touched: boolean[]
}

/** A definition that has changed meanwhile gets no older fields. */
const nameFor = (fields: readonly FormField[]) => `form ${fields.map(({ id }) => id).join()}`

export function useFormDraft(fields: Ref<FormField[]>, getRest: () => Omit<FormDraft, 'fields'>) {
  const { takeKept } = useOwnPage()

  onSuspend(() => {
    const touched = fields.value.map((field) => new Cell(field).isTouched)
    if (!touched.includes(true)) return undefined
    const draft: KeptDraft = { fields: fields.value, ...getRest(), touched }
    return { [nameFor(fields.value)]: draft }
  })

  /** The draft for these fields, if there is one that has not been taken yet. */
  return function takeDraft(fresh: readonly FormField[]): FormDraft | undefined {
    const draft = takeKept(nameFor(fresh)) as KeptDraft | undefined
    draft?.fields.forEach((field, index) => draft.touched[index] && touch(field))
    return draft
  }
}

// How a field finds another: in its own row first, then in its form, then in the form that has opened this one.
import type { Cell } from '../model/cell'
import type { Form } from '../useForm'

export function cellsAround(form: Form, from?: Cell): Cell[] {
  return [...(from?.rowCells() ?? []), ...form.cells.value, ...(form.parent?.cells.value ?? [])]
}

export const cellById = (form: Form, id: string, from?: Cell) =>
  cellsAround(form, from).find(({ field }) => field.id === id)

export const cellBySign = (form: Form, sign: string, from?: Cell) =>
  cellsAround(form, from).find(({ field }) => field.field_sign === sign)

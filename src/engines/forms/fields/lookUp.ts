// How a field finds another: in its own row first, then in its form, then in the form that has opened this one.
import type { Cell } from '../model/cell'

interface Around {
  cells: { readonly value: Cell[] }
  parent?: Pick<Around, 'cells'>
}

export function cellsAround(form: Around, from?: Cell): Cell[] {
  return [...(from?.rowCells() ?? []), ...form.cells.value, ...(form.parent?.cells.value ?? [])]
}

export const cellById = (form: Around, id: string, from?: Cell) =>
  cellsAround(form, from).find(({ field }) => field.id === id)

export const cellBySign = (form: Around, sign: string) =>
  cellsAround(form).find(({ field }) => field.field_sign === sign)

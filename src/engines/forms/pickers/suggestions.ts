import { isOn, textOf } from '@/lib'
import type { RelationCell, RelationColumn } from '@/server'
import { brokenRule } from '../model/submit'

const unmarked = (value: unknown) => textOf(value).replaceAll('#', '')

/** The lines of a record's card: the cells that a column names. */
export function suggestionLines(row: readonly RelationCell[], columns: readonly RelationColumn[]) {
  return row
    .filter((cell) => columns.some(({ key, code }) => cell.key === key || cell.key === code))
    .map(({ title, value }) => ({
      label: `${unmarked(title)}: `,
      text: [value].flat().map(unmarked).join('、'),
      isWide: isOn(columns.find((column) => column.title === title)?.line),
    }))
}

/** Why a new record cannot be saved, if it cannot. Every cell is required. */
export function faultOfSuggestion(cells: readonly RelationCell[]): string | undefined {
  const faultOf = (cell: RelationCell) =>
    brokenRule(cell, textOf(cell.value)) ?? (cell.value === '' ? `${cell.title}不可为空` : undefined)
  return cells.map(faultOf).find(Boolean)
}

export function lastHolding<Row>(
  rows: readonly Row[],
  valuesOf: (row: Row) => unknown[],
  value = '',
): Row | undefined {
  return rows.filter((row) => value !== '' && valuesOf(row).some((held) => textOf(held) === value)).at(-1)
}

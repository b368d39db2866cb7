import { isOn, textOf } from '@/lib'
import type { RelationCell, RelationColumn } from '@/server'
import { brokenRule } from '../model/submit'

const unmarked = (value: unknown) => textOf(value).replaceAll('#', '')
const valueText = ({ value }: RelationCell) => [value].flat().map(unmarked).join('、')

/** Whether a record says what was entered. Its keys may differ, since a cell may have that of its dictionary. */
export const holdsCells = (row: readonly RelationCell[], entered: readonly RelationCell[]) =>
  entered.every((cell) => row.some((held) => valueText(held) === valueText(cell)))

/** The lines of a record's card: the cells that a column names. */
export function suggestionLines(row: readonly RelationCell[], columns: readonly RelationColumn[]) {
  return row
    .filter((cell) => columns.some(({ key, code }) => cell.key === key || cell.key === code))
    .map((cell) => ({
      label: `${unmarked(cell.title)}: `,
      text: valueText(cell),
      isWide: isOn(columns.find(({ title }) => title === cell.title)?.line),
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

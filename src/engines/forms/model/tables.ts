import { isOn, sumOfAmounts, textOf } from '@/lib'
import type { ColumnSum, Field, FormField, ListData, ListRow } from '@/server'
import { isMultiple, isSet, lineOf } from './values'

export function layoutOf({ pattern }: Field<'List'>): 'page' | 'cards' | 'inline' {
  return ({ 1: 'cards', 2: 'inline' } as const)[String(pattern)] ?? 'page'
}

export function blankRow({ header }: ListData): ListRow {
  return { pk_id: '', ...Object.fromEntries(header.map(({ field_sign }) => [field_sign, ''])) }
}

export function takeOutRow({ listData }: Field<'List'>, row: ListRow): void {
  const index = listData.rowData.indexOf(row)
  if (index >= 0) listData.rowData.splice(index, 1)
}

/** A script may have computed a 0. */
const isVoid = (value: unknown) => [value].flat().every((part) => part == null || Number(part) === 0)

/**
 * Takes the new rows out in which nothing was entered, where they lack what their table requires. The page of rows cannot delete
 * the first one.
 */
export function dropBlankRows({ listData }: Field<'List'>): void {
  const { header, rowData } = listData
  const isLacking = (row: ListRow) =>
    header.some(({ isRequired, field_sign }) => isOn(isRequired) && !row[field_sign])
  const isBlank = (row: ListRow) =>
    !row.id && !row.pk_id && header.every(({ field_sign }) => isVoid(row[field_sign]))
  listData.rowData = rowData.filter((row) => !isBlank(row) || !isLacking(row))
}

function sumOf({ field_sign, title }: FormField, rows: readonly ListRow[]): ColumnSum {
  return { id: field_sign, title, text: sumOfAmounts(rows.map((row) => row[field_sign])) }
}

/** Only the page of rows also sums quantities. */
export function computeSums({ header, rowData }: ListData, kinds = ['Money']): Record<string, ColumnSum> {
  const summed = header.filter((column) => kinds.includes(column.element) && isOn(column.is_total))
  return Object.fromEntries(summed.map((column) => [column.field_sign, sumOf(column, rowData)]))
}

export const shownSums = ({ summation = {} }: ListData): ColumnSum[] => Object.values(summation)

function isUniqueColumn(column: FormField): boolean {
  return column.element === 'Choice' && !isMultiple(column) && isSet(column.isDict) && isSet(column.isOnly)
}

/** The message if the row repeats a value that may stand in the table only once. Empty cells may repeat. */
export function repetitionIn(row: ListRow, others: readonly ListRow[], columns: readonly FormField[]) {
  const repeated = columns.filter(isUniqueColumn).find(({ field_sign }) => {
    const text = textOf(row[field_sign])
    return text !== '' && others.some((other) => textOf(other[field_sign]) === text)
  })
  return repeated && `【${repeated.title}】不能重复添加，请重试`
}

export const firstAmountColumn = ({ header }: ListData) => header.find(({ element }) => element === 'Money')

export function cardOf({ listData, showTitle, showList = [] }: Field<'List'>, row: ListRow) {
  const { header } = listData
  const isListed = ({ element, id }: FormField) =>
    element !== 'Money' && (showList.length === 0 || showList.includes(id))
  return {
    title: textOf(row[showTitle?.left || (header[0]?.field_sign ?? '')]) || '暂无标题',
    amount: textOf(row[showTitle?.right || (firstAmountColumn(listData)?.field_sign ?? '')]),
    lines: header
      .filter(isListed)
      .map((column) => ({ column, text: lineOf(column, row[column.field_sign]) })),
  }
}

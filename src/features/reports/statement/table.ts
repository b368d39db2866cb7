// What stands in the cells of a statement's table.
import { decimalMath, isNumeric, moneyFormat, textOf } from '@/lib'
import type { WsTableColumn } from '@/server'

export type TableRow = Record<string, unknown>

function write({ measureFormat, measureMonad = '' }: WsTableColumn, value: unknown): string {
  const text = textOf(value)
  return (measureFormat === 'money' && isNumeric(text) ? moneyFormat(text) : text) + measureMonad
}

const isNothing = (value: unknown) => !value || value === '0'

/** Fixed columns show their values as they come. */
export function cellOf(column: WsTableColumn, row: TableRow): string {
  const value = row[column.key]
  if (isNothing(value)) return '-'
  return column.isFixed ? textOf(value) : write(column, value)
}

export function tagOf({ key, filter }: WsTableColumn, row: TableRow): string {
  return filter?.options.find(({ value }) => textOf(value) === textOf(row[key]))?.label ?? '未知'
}

export function sumOf(column: WsTableColumn, rows: readonly TableRow[]): string {
  if (!column.isSum) return '-'
  const sum = decimalMath.sum(rows.map((row) => textOf(row[column.key])).filter(isNumeric))
  return column.isFixed && sum === 0 ? '-' : write(column, sum)
}

// What registers group and search, invoices and incomes alike.
import { texts, type Call } from '../../call.ts'
import { groupBy, sum } from '../projects/books.ts'

interface Registered {
  /** Of its group, in the present grouping. */
  title: string
  amount: string
}

/** In the order in which the titles first occur, but the newest month or day first. */
export function groupsOf(rows: Registered[]) {
  const groups = [...groupBy(rows, ({ title }) => title)]
  if (/^\d{4}\D/.test(rows[0]?.title ?? '')) groups.sort(([a], [b]) => b.localeCompare(a))
  return groups.map(([title, held]) => ({ title, num: held.length, total_money: sum(held) }))
}

export const monthOf = (day: string) => `${day.slice(0, 4)}年${day.slice(5, 7)}月`

/** Whether a day lies in the range that a field names. Either end may be open. */
export function isWithin(call: Call, field: string, day: string): boolean {
  if (call.fields[field] === undefined) return true
  const [from = '', to = ''] = texts(call, field)
  return (!from || day >= from) && (!to || day <= to)
}

/** Whether the text holds what a field names. */
export function isNamed({ fields }: Call, field: string, text: unknown): boolean {
  const wanted = fields[field]
  return typeof wanted !== 'string' || (typeof text === 'string' && text.includes(wanted))
}

// The weeks, from Monday on, and the months that the totals are for.
import { dateText } from '@/lib'
import type { PeriodQuery } from '@/server'

export type SpanKind = 'week' | 'month'

export interface Span extends PeriodQuery {
  first: Date
  title: string
}

/** The server knows a week by dates without zeros. */
const shortDate = (date: Date) => `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`
const withoutYear = (text: string) => text.slice(text.indexOf('-') + 1)

/** The week or month that holds this day, or one so many steps further. */
export function spanOf(kind: SpanKind, day: Date, steps = 0): Span {
  const [year, month, date] = [day.getFullYear(), day.getMonth(), day.getDate()]
  if (kind === 'month') {
    const [first, last] = [new Date(year, month + steps, 1), new Date(year, month + steps + 1, 0)]
    const title = `${first.getFullYear()}.${first.getMonth() + 1}`
    return { first, title, start_time: dateText(first), end_time: dateText(last) }
  }
  const monday = date - ((day.getDay() + 6) % 7) + 7 * steps
  const [first, last] = [new Date(year, month, monday), new Date(year, month, monday + 6)]
  const [start_time, end_time] = [shortDate(first), shortDate(last)]
  return { first, title: `${withoutYear(start_time)}至${withoutYear(end_time)}`, start_time, end_time }
}

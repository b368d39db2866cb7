// Amounts by month, as charts show them.
import type { Trend } from '@/server/types'
import { sum, type Dated } from './books.ts'

export const monthOf = ({ date }: Pick<Dated, 'date'>) => date.slice(0, 7)

/** Every month from the first entry's to the last one's, as YYYY-MM. */
export function monthsOf(entries: Pick<Dated, 'date'>[]): string[] {
  const known = entries.map(monthOf).filter(Boolean).sort()
  const [first = '', last = ''] = [known[0], known.at(-1)]
  const months: string[] = []
  for (let month = first; month && month <= last; month = nextMonth(month)) months.push(month)
  return months
}

function nextMonth(month: string): string {
  const [year = 0, number = 0] = month.split('-').map(Number)
  return number === 12 ? `${year + 1}-01` : `${year}-${String(number + 1).padStart(2, '0')}`
}

/** The amounts of each month, or of all months up to it. */
export function amountsBy(months: string[], entries: Dated[], isRunning = false): string[] {
  return months.map((month) =>
    sum(entries.filter((entry) => (isRunning ? monthOf(entry) <= month : monthOf(entry) === month))),
  )
}

/** One series for each name. */
export function trendOf(
  series: Record<string, Dated[]>,
  { type, isRunning }: { type?: 'line' | 'bar'; isRunning?: boolean } = {},
) {
  const xAxis = monthsOf(Object.values(series).flat())
  return {
    xAxis,
    series: Object.entries(series).map(([name, entries]) => ({
      name,
      type,
      data: amountsBy(xAxis, entries, isRunning),
    })),
  } satisfies Trend
}

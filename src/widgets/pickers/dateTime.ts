// The date picker's texts ("2024-03-05 09:07") and columns.
import { twoDigits } from '@/lib'

const UNITS = ['year', 'month', 'day', 'hour', 'minute', 'second'] as const
type Unit = (typeof UNITS)[number]
type Parts = Record<Unit, number>

/** In the order in which the servers number the types. */
const UNITS_OF_TYPE = {
  year: UNITS.slice(0, 1),
  'year-month': UNITS.slice(0, 2),
  date: UNITS.slice(0, 3),
  datetime: UNITS.slice(0, 5),
  'datetime-all': UNITS,
  time: UNITS.slice(3),
  'hour-minute': UNITS.slice(3, 5),
}
export type DateTimeType = keyof typeof UNITS_OF_TYPE
export const DATE_TIME_TYPES = Object.keys(UNITS_OF_TYPE) as DateTimeType[]

const SUFFIXES: Record<Unit, string> = {
  year: '年',
  month: '月',
  day: '日',
  hour: '时',
  minute: '分',
  second: '秒',
}
const SEPARATORS: Record<Unit, string> = {
  year: '',
  month: '-',
  day: '-',
  hour: ' ',
  minute: ':',
  second: ':',
}

/** Far enough back for a birthday. */
const FIRST_YEAR = 1940
const YEARS_AHEAD = 20

function partsOfDate(date: Date): Parts {
  return {
    year: date.getFullYear(),
    month: date.getMonth() + 1,
    day: date.getDate(),
    hour: date.getHours(),
    minute: date.getMinutes(),
    second: date.getSeconds(),
  }
}

/** What the numbers do not say is taken from `fallback`. */
function partsOf(type: DateTimeType, numbers: readonly number[], fallback: Parts): Parts {
  const said = UNITS_OF_TYPE[type].map((unit, index) => [unit, numbers[index] ?? fallback[unit]] as const)
  return { ...fallback, ...Object.fromEntries(said) }
}

const numbersIn = (text: string) => (text.match(/\d+/g) ?? []).map(Number)

function rangeOf(unit: Unit, { year, month }: Parts): [first: number, last: number] {
  if (unit === 'year')
    return [Math.min(FIRST_YEAR, year), Math.max(new Date().getFullYear() + YEARS_AHEAD, year)]
  if (unit === 'month') return [1, 12]
  if (unit === 'day') return [1, new Date(year, month, 0).getDate()]
  return [0, unit === 'hour' ? 23 : 59]
}

/** The earliest and the latest choice, as far as they are written: "2030" reaches to the end of that year. */
export interface DateBounds {
  start?: string
  end?: string
}

/** The picker's columns around a choice, and that choice moved into them: 31 February becomes its last day. */
export function dateColumns(type: DateTimeType, choice: string | readonly number[], bounds: DateBounds = {}) {
  const units = UNITS_OF_TYPE[type]
  const parts = partsOf(
    type,
    typeof choice === 'string' ? numbersIn(choice) : choice,
    partsOfDate(new Date()),
  )

  /** A bound limits a column only while the columns before it stand on that bound. */
  function limitAt(column: number, bound = ''): number | undefined {
    const numbers = numbersIn(bound)
    return units.slice(0, column).every((unit, at) => parts[unit] === numbers[at])
      ? numbers[column]
      : undefined
  }

  const columns = units.map((unit, column) => {
    const [lowest, highest] = rangeOf(unit, parts)
    const first = limitAt(column, bounds.start) ?? lowest
    const last = Math.max(limitAt(column, bounds.end) ?? highest, first)
    parts[unit] = Math.min(Math.max(parts[unit], first), last)
    const values = Array.from({ length: last - first + 1 }, (_, index) => first + index)
    return values.map((value) => ({ value, text: twoDigits(value) + SUFFIXES[unit] }))
  })
  return { columns, values: units.map((unit) => parts[unit]) }
}

export function dateTimeText(type: DateTimeType, values: readonly number[]): string {
  return UNITS_OF_TYPE[type]
    .map((unit, index) => SEPARATORS[unit] + twoDigits(values[index] ?? 0))
    .join('')
    .trim()
}

/** The first and the last second of the period that a picked text names, in ms. A time of day is today's. */
export function periodOf(type: DateTimeType, text: string): { start: number; end: number } {
  const today = { ...partsOfDate(new Date()), hour: 0, minute: 0, second: 0 }
  const units = UNITS_OF_TYPE[type]
  const parts = partsOf(type, numbersIn(text), units[0] === 'year' ? { ...today, month: 1, day: 1 } : today)
  const timeOf = ({ year, month, day, hour, minute, second }: Parts) =>
    new Date(year, month - 1, day, hour, minute, second).getTime()
  const finest = units.at(-1) ?? 'day'
  return { start: timeOf(parts), end: timeOf({ ...parts, [finest]: parts[finest] + 1 }) - 1000 }
}

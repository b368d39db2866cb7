interface TimePreset {
  text: string
  /** The first day of the range that ends today. "全部" has none. */
  start?: (today: Date) => Date
}

const daysBack = (today: Date, days: number) =>
  new Date(today.getFullYear(), today.getMonth(), today.getDate() - days)

function sixMonthsBack(today: Date): Date {
  const [year, month, day] = [today.getFullYear(), today.getMonth(), today.getDate()]
  const lengthOf = (index: number) => new Date(year, index + 1, 0).getDate()
  const last = lengthOf(month - 6)
  // If the earlier month lacks the day, the last day is taken. From July on, the distance from the month's end stays.
  const beyond = month >= 6 ? last - (lengthOf(month) - day) : last
  return new Date(year, month - 6, day <= last ? day : beyond)
}

const ALL: TimePreset = { text: '全部' }
const MONTH: TimePreset = { text: '本月', start: (today) => new Date(today.getFullYear(), today.getMonth()) }
const YEAR: TimePreset = { text: '本年', start: (today) => new Date(today.getFullYear(), 0) }

export const SHORT_PRESETS: readonly TimePreset[] = [
  ALL,
  { text: '今天', start: (today) => daysBack(today, 0) },
  { text: '近三天', start: (today) => daysBack(today, 2) },
  { text: '本周', start: (today) => daysBack(today, (today.getDay() + 6) % 7) },
  MONTH,
  YEAR,
]

export const LONG_PRESETS: readonly TimePreset[] = [
  ALL,
  MONTH,
  { text: '近半年', start: sixMonthsBack },
  YEAR,
]

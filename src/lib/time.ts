export const SECOND = 1000
export const MINUTE = 60_000
export const HOUR = 3_600_000
export const DAY = 86_400_000

/** Milliseconds since the epoch, a date, or a date text in local time. */
type Time = number | string | Date

export const twoDigits = (value: number) => String(value).padStart(2, '0')

function toDate(time: Time): Date {
  if (typeof time !== 'string') return new Date(time)
  if (/^\d{10,}$/.test(time)) return new Date(Number(time))
  // With dashes, Safari refuses a date with a time, and every engine reads a bare date as UTC.
  return new Date(/\dT\d/.test(time) ? time : time.replaceAll('-', '/'))
}

function calendarDaysBetween(earlier: Date, later: Date): number {
  const dayOf = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY
  return dayOf(later) - dayOf(earlier)
}

/** The name of a weekday, 0 being Sunday. */
export function getDay(weekday: number): string {
  const name = '日一二三四五六'[weekday]
  return name ? `星期${name}` : ''
}

/** The parts of a time as texts. `ms` is the minute and `ss` the second. */
export function timeFormatFn(time: Time) {
  const date = toDate(time)
  return {
    y: String(date.getFullYear()),
    m: twoDigits(date.getMonth() + 1),
    d: twoDigits(date.getDate()),
    h: twoDigits(date.getHours()),
    ms: twoDigits(date.getMinutes()),
    ss: twoDigits(date.getSeconds()),
    w: getDay(date.getDay()),
  }
}

/** YYYY-MM-DD. */
export function dateText(time: Time): string {
  const { y, m, d } = timeFormatFn(time)
  return `${y}-${m}-${d}`
}

/** hh:mm, or hh:mm:ss. */
export function clockText(time: Time, hasSeconds = false): string {
  const { h, ms, ss } = timeFormatFn(time)
  return hasSeconds ? `${h}:${ms}:${ss}` : `${h}:${ms}`
}

/** In milliseconds. */
export const timeOf = (time: Time) => toDate(time).getTime()

/** A time in ms, cut to whole seconds. */
export const wholeSeconds = (time: number) => Math.floor(time / SECOND) * SECOND

/** In English, as a phone's browser may know few languages, and would fall back on one with another order. */
const DAY_IN_CHINA = new Intl.DateTimeFormat('en', { timeZone: 'Asia/Shanghai' })

/** YYYY-MM-DD of a time in whole seconds. The servers write a date as its midnight in China, also for a phone abroad. */
export function getLocalTime(seconds: number | string): string {
  const time = Number(seconds) * SECOND
  return dateText(Number.isNaN(time) ? time : DAY_IN_CHINA.format(time))
}

/** How long ago, roughly: "刚刚", "5分钟前", "昨天", "5月7日". Across midnight, ten minutes ago is "昨天". */
export function timeShowFn(time: Time, now = Date.now()): string {
  const [date, today] = [toDate(time), new Date(now)]
  const elapsed = now - date.getTime()
  const days = calendarDaysBetween(date, today)
  if (elapsed < MINUTE) return '刚刚'
  if (days === 1) return '昨天'
  if (elapsed < HOUR) return `${Math.floor(elapsed / MINUTE)}分钟前`
  if (elapsed < DAY) return `${Math.floor(elapsed / HOUR)}小时前`
  if (days === 2) return '前天'
  if (days === 3) return '3天前'
  if (date.getFullYear() !== today.getFullYear()) return dateText(date)
  return `${date.getMonth() + 1}月${date.getDate()}日`
}

/** When, with the clock time: "30秒钟前", "09:15", "昨天 09:15". Across midnight, ten minutes ago is "10分钟前". */
export function timestampToText(time: number, now = Date.now()): string {
  // The server's clock may be ahead of the phone's.
  const elapsed = Math.max(now - time, 0)
  if (elapsed < MINUTE) return `${Math.floor(elapsed / SECOND)}秒钟前`
  if (elapsed < HOUR) return `${Math.floor(elapsed / MINUTE)}分钟前`

  const [date, today] = [new Date(time), new Date(now)]
  const clock = clockText(date)
  const days = calendarDaysBetween(date, today)
  if (days === 0) return clock
  if (days === 1 && date.getMonth() === today.getMonth()) return `昨天 ${clock}`
  if (date.getFullYear() === today.getFullYear())
    return `${date.getMonth() + 1}月${date.getDate()}日 ${clock}`
  return `${date.getFullYear()}/${date.getMonth() + 1}/${date.getDate()} ${clock}`
}

/** What is left of a duration, from its largest unit on: "1天01时01分01秒", "01时0分0秒". */
export function countDownFn(duration: number): string {
  const left = Math.max(duration, 0)
  const part = (unit: number, perNext: number) => {
    const count = Math.floor(left / unit) % perNext
    return count === 0 ? '0' : twoDigits(count)
  }
  return [
    left >= DAY ? `${Math.floor(left / DAY)}天` : '',
    left >= HOUR ? `${part(HOUR, 24)}时` : '',
    left >= MINUTE ? `${part(MINUTE, 60)}分` : '',
    `${part(SECOND, 60)}秒`,
  ].join('')
}

import { timeFormatFn } from '@/lib'

function dayText(time: number): string {
  const { y, m, d } = timeFormatFn(time)
  return `${y === String(new Date().getFullYear()) ? '' : `${y}年`}${m}月${d}日`
}

/** The date above a row; empty when the row before it is of the same day. */
export function dateHeader(time: number, timeBefore?: number): string {
  return timeBefore !== undefined && dayText(timeBefore) === dayText(time) ? '' : dayText(time)
}

import { dateText, getLocalTime, timeFormatFn } from '@/lib'
import type { WorkerClock } from '@/server'

/** The days of a month up to today, and the day to show first: the one with today's number, or else the last. */
export function daysOfMonth(month: string, now: number) {
  const [year = 0, number = 0] = month.split('-').map(Number)
  const last = dateText(new Date(year, number, 0))
  const end = month === dateText(now).slice(0, 7) ? dateText(now) : last
  const sameNumber = `${month}-${timeFormatFn(now).d}`
  return { start: `${month}-01`, end, chosen: sameNumber < end ? sameNumber : end }
}

/** Any day within reach of a picker. */
export function anyDay(now: number) {
  const { y, m, d } = timeFormatFn(now)
  return { start: `${Number(y) - 60}-${m}-${d}`, end: `${Number(y) + 2}-${m}-${d}` }
}

/** A date of the server, which may be missing. */
export const dayText = (seconds?: number | '') => (seconds ? getLocalTime(seconds) : '')

const REPAIRS = ['', '补卡申请中', '补卡成功', '补卡未通过']
const ANOMALIES = ['', '异常处理中', '异常处理完成', '异常处理未通过']

export function labelsOf({ is_repair, is_anomaly }: Pick<WorkerClock, 'is_repair' | 'is_anomaly'>): string[] {
  const labels = [REPAIRS[is_repair], ANOMALIES[is_anomaly]].flatMap((label) => label || [])
  return labels.length > 0 ? labels : ['异常反馈']
}

// What somebody has punched on a day, and what they have missed. The local service counts by it too.
import type { DayAttendance, ListedPunch, PunchKind } from '@/server/types'
import { dateText, timeOf } from '../../../lib/time.ts'
import { periodTimes } from './periods.ts'

export interface MissingPunch {
  from_type: PunchKind
  /** When it was due: "hh:mm". */
  section_time: string
  isLack: true
}

export type TimelineEntry = ListedPunch | MissingPunch

export const isMissing = (entry: TimelineEntry): entry is MissingPunch => 'isLack' in entry

/** Today, a start counts as missing only from `start_time_after` on. */
export function disposeAttendance(
  { week: { date_time }, section = [], section_type, group_id, list }: DayAttendance,
  now: number,
): TimelineEntry[] {
  if (Array.isArray(list) && list.length > 0) return []
  const punches = Array.isArray(list) ? {} : list
  const made = Object.values(punches).filter((punch) => punch !== undefined)
  if (made.length > 0 && !group_id) return made

  const isOtherDay = date_time !== dateText(now)
  return section.slice(0, Number(section_type)).flatMap((period, index): TimelineEntry[] => {
    const due = periodTimes(date_time, period)
    const { start_time, end_time, start_time_after } = period
    const hasStarted = isOtherDay || !start_time_after || now > timeOf(start_time_after)
    const missing = (from_type: PunchKind, section_time: string, isMissed: boolean): MissingPunch[] =>
      isMissed ? [{ from_type, section_time, isLack: true }] : []
    const [start, end] = [punches[`start${index + 1}`], punches[`end${index + 1}`]]
    return [
      ...(start ? [start] : missing('start', start_time, hasStarted && now > due.start)),
      ...(end ? [end] : missing('end', end_time, now > due.end)),
    ]
  })
}

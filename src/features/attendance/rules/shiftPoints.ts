// The points of a shift (start 1, end 1, start 2 …) as its editor places them: in order, over one midnight at most.
import type { AttendShift, ShiftRow, ShiftSection } from '@/server/types'
import { MINUTE } from '../../../lib/time.ts'
import { periodTimes } from './periods.ts'

export interface ShiftPoint {
  /** "hh:mm", or empty. */
  time: string
  /** 1: on the day after the shift's own. */
  across: 0 | 1
}

const MOST_PERIODS = 3
const AFTER_PREVIOUS = '当前设置的时间点必须在上一个节点时间之后'
const BEFORE_NEXT = '当前设置的时间点必须在下一个节点时间之前'

/** A point that is not later than the one before it begins the next day. */
function daysOf(times: readonly string[]): number[] {
  let day = 0
  let last = ''
  return times.map((time) => {
    if (time && time <= last) day++
    last = time || last
    return day
  })
}

function pointsAt(times: readonly string[]): ShiftPoint[] {
  const days = daysOf(times)
  return times.map((time, index) => ({ time, across: time && days[index] ? 1 : 0 }))
}

/** Whether a period starts at the very time at which the one before it ends. `daysOf` would take that for the next day. */
const startsAtEnd = (times: readonly string[], start: number) =>
  start > 0 && start % 2 === 0 && Boolean(times[start]) && times[start] === times[start - 1]

export function hasPauses(section: readonly ShiftSection[]): boolean {
  const times = section.flatMap(({ start_time, end_time }) => [start_time, end_time])
  return !times.some((_, index) => startsAtEnd(times, index))
}

/** All points with the picked time at `index`, or the reason to refuse it. */
export function placeTime(
  points: readonly ShiftPoint[],
  index: number,
  picked: string,
): ShiftPoint[] | { refusal: string } {
  const times = points.map(({ time }, at) => (at === index ? picked : time))
  const days = daysOf(times)
  if ((days[index] ?? 0) > 1 || startsAtEnd(times, index)) return { refusal: AFTER_PREVIOUS }
  // If this is the first time in the shift, the points after it have no settled day yet, and may move to the next one.
  const givesDays = points.slice(0, index + 1).every(({ time }) => !time)
  const isPushed = points.some(({ time, across }, at) => {
    const day = days[at] ?? 0
    return at > index && time && (day > 1 || (day > across && !givesDays))
  })
  return isPushed || startsAtEnd(times, index + 1) ? { refusal: BEFORE_NEXT } : pointsAt(times)
}

/** Gives the points of all periods that a shift can have. Those of absent periods are empty. */
export function pointsOf(section: readonly ShiftSection[]): ShiftPoint[] {
  const times = Array.from({ length: MOST_PERIODS }, (_, index) => section[index])
  return pointsAt(times.flatMap((period) => [period?.start_time ?? '', period?.end_time ?? '']))
}

export function sectionsOf(points: readonly ShiftPoint[], count: number): ShiftSection[] {
  return Array.from({ length: count }, (_, index) => {
    const [start, end] = points.slice(index * 2)
    return {
      number: index + 1,
      start_time: start?.time ?? '',
      end_time: end?.time ?? '',
      start_across: start?.across ?? 0,
      end_across: end?.across ?? 0,
    }
  })
}

const ANY_DAY = '2026-01-01'

const minutesOf = (period: Pick<ShiftSection, 'start_time' | 'end_time'>) => {
  const { start, end } = periodTimes(ANY_DAY, period)
  return period.start_time && period.end_time ? (end - start) / MINUTE : 0
}

/** In minutes. Only a shift of one period has a rest that counts. */
export function workTime(section: readonly ShiftSection[], rest = { start_time: '', end_time: '' }): number {
  const work = section.reduce((sum, period) => sum + minutesOf(period), 0)
  return Math.max(work - (section.length === 1 ? minutesOf(rest) : 0), 0)
}

/** A shift as the lists show it. */
export function shiftRow({ id, name, section }: Pick<AttendShift, 'id' | 'name' | 'section'>): ShiftRow {
  const [on1, off1, on2, off2, on3, off3] = pointsOf(section).map(({ time }) => time)
  return {
    id,
    type_name: name,
    one_on_time: on1 ?? '',
    one_off_time: off1 ?? '',
    two_on_time: on2 ?? '',
    two_off_time: off2 ?? '',
    three_on_time: on3 ?? '',
    three_off_time: off3 ?? '',
  }
}

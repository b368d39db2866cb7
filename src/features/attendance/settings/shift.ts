// A shift in its editor: what the rows show, and what a change in one row does to the others.
import { HOUR, isOn, MINUTE, textOf } from '@/lib'
import type { KeyOf } from '@/saving'
import type { AttendShift, ShiftForm } from '@/server'
import { hasPauses, placeTime, pointsOf, sectionsOf, workTime, type ShiftPoint } from '../rules/shiftPoints'

type Kept = Omit<AttendShift, 'id' | 'section' | 'section_type' | 'work_time'>

/** `points` has room for all periods that a shift can have. Those behind the first `periods` are empty. */
export interface ShiftDraft extends Kept {
  periods: number
  points: ShiftPoint[]
}

export const newShift = (): ShiftDraft => ({
  name: '',
  periods: 1,
  points: pointsOf([]),
  attend_days: 1,
  is_rest_time: 0,
  rest_time_start: '',
  rest_time_end: '',
  serious_late_time: 0,
  absent_time: 0,
})

/** The server may leave out what is empty or off, but gets all of it back. */
export function readShift(stored: AttendShift): ShiftDraft {
  const { name, section, section_type, attend_days, is_rest_time } = stored
  return {
    name,
    periods: Number(section_type),
    // Some other client may have kept more periods than the shift has.
    points: pointsOf(section.slice(0, Number(section_type))),
    // A shift may count for 0 days.
    attend_days: textOf(attend_days) || 1,
    is_rest_time: isOn(is_rest_time) ? 1 : 0,
    rest_time_start: stored.rest_time_start || '',
    rest_time_end: stored.rest_time_end || '',
    serious_late_time: stored.serious_late_time || 0,
    absent_time: stored.absent_time || 0,
  }
}

const lateTimeFn = (most: number) => [
  { name: '关闭', value: 0 },
  ...Array.from({ length: most }, (_, index) => ({ name: `${index + 1}分钟`, value: index + 1 })),
]
export const SERIOUS_TIMES = lateTimeFn(60)
export const ABSENT_TIMES = lateTimeFn(360)
export const COUNTS = [1, 2, 3].map((value) => ({ name: `${value * 2}次`, value }))

export function setPeriods(draft: ShiftDraft, periods: number): void {
  draft.periods = periods
  draft.points = pointsOf(sectionsOf(draft.points, periods))
}

/** Gives the reason if the picked time is refused. So does `setRest`. */
export function setPoint(draft: ShiftDraft, index: number, picked: string): string | undefined {
  const placed = placeTime(draft.points, index, picked)
  if ('refusal' in placed) return placed.refusal
  draft.points = placed
  return undefined
}

const isRestReversed = ({ rest_time_start: start, rest_time_end: end }: ShiftDraft) =>
  start !== '' && end !== '' && start >= end

export function setRest(draft: ShiftDraft, end: 'rest_time_start' | 'rest_time_end', picked: string) {
  draft[end] = picked
  if (!isRestReversed(draft)) return undefined
  draft[end] = ''
  return '【午休结束时间】必须大于【午休开始时间】'
}

/** Parts of two shifts may make up one with other hours. So where two managers have changed it, the later save stands whole. */
export const keyOfShift: KeyOf = (shift) => shift

function workTimeOf({ points, periods, is_rest_time, rest_time_start, rest_time_end }: ShiftDraft): number {
  const rest = is_rest_time ? { start_time: rest_time_start, end_time: rest_time_end } : undefined
  return workTime(sectionsOf(points, periods), rest)
}

export function workTimeText(draft: ShiftDraft): string {
  const minutes = workTimeOf(draft)
  const perHour = HOUR / MINUTE
  return `${Math.floor(minutes / perHour)}小时${minutes % perHour}分钟`
}

export function faultOf({ name, points, periods }: ShiftDraft): string | undefined {
  if (!name) return '请正确填写班次名称'
  const isWhole = points.slice(0, periods * 2).every((point) => point.time)
  if (!isWhole) return '【打卡时段】配置不完全，请检查配置'
  return hasPauses(sectionsOf(points, periods)) ? undefined : '【上班打卡】不能与上一个【下班打卡】时间相同'
}

export function toForm(draft: ShiftDraft): ShiftForm {
  const { periods, points, ...kept } = draft
  return {
    ...kept,
    section_type: String(periods),
    section: sectionsOf(points, periods),
    work_time: workTimeOf(draft),
  }
}

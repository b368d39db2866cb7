// Which shift somebody has on a day, and which day a moment belongs to.
import type { ClockRecord, TimedSection, TodayShift } from '@/server/types'
import { periodTimes } from '../../../src/features/attendance/rules/periods.ts'
import { DAYS, WEEKDAYS } from '../../../src/features/attendance/rules/weekdays.ts'
import { clockText, DAY, dateText, HOUR, SECOND, timeOf } from '../../../src/lib/time.ts'
import type { World } from '../../world.ts'
import type { Membership } from '../companies/world.ts'
import type { AttendPlan, HeldGroup, HeldShift } from './world.ts'

export type Member = Pick<Membership, 'userId' | 'companyId'>

const FROM_SUNDAY = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const
/** The last end of a shift can be punched for so long: after a night, or after the midnight that follows a day. */
const LATEST_END = 4 * HOUR

export const dayAfter = (day: string, days = 1) => dateText(timeOf(`${day} 12:00`) + days * DAY)

export function planOn(world: World, companyId: string, day: string): AttendPlan | undefined {
  return world.attendPlans.filter((plan) => plan.companyId === companyId && plan.from <= day).at(-1)
}

/** The first punch of a night. Whoever has begun one ends it, whatever is settled meanwhile. */
function nightBegun(world: World, member: Member, day: string): ClockRecord | undefined {
  const record = punchesOn(world, member, day)[0]?.record
  return record?.shift?.section.at(-1)?.end_across ? record : undefined
}

export function groupOn(world: World, member: Member, day: string): HeldGroup | undefined {
  const groups = planOn(world, member.companyId, day)?.groups
  const night = nightBegun(world, member, day)
  return (
    groups?.find(({ id }) => id === night?.group_id) ??
    groups?.find(({ userIds }) => userIds.includes(member.userId))
  )
}

function shiftOn(world: World, member: Member, day: string): HeldShift | undefined {
  const group = groupOn(world, member, day)
  const id = group?.[FROM_SUNDAY[new Date(timeOf(day)).getDay()] ?? 'sunday']
  return planOn(world, member.companyId, day)?.shifts.find((shift) => shift.id === id)
}

const dateTimeText = (time: number) => `${dateText(time)} ${clockText(time, true)}`

const middle = (a: number, b: number) => Math.floor((a + b) / 2 / SECOND) * SECOND

function latestEnd(world: World, member: Member, day: string, end: number): number {
  const nextDay = dayAfter(day)
  const from = Math.max(end, timeOf(`${nextDay} 00:00`))
  const next = shiftOn(world, member, nextDay)?.section[0]
  const pause = next ? middle(from, periodTimes(nextDay, next).start) : Infinity
  return Math.min(from + LATEST_END, pause)
}

/** Its window ends with the next day's first shift, which may be another by now. */
function restOfNight(world: World, member: Member, day: string, shift: TodayShift): TodayShift {
  const section = shift.section.map((period) => {
    if (period !== shift.section.at(-1)) return period
    const last = latestEnd(world, member, day, periodTimes(day, period).end)
    return { ...period, end_time_after: dateTimeText(last) }
  })
  return { ...shift, section }
}

/** A day's shift as the phones get it, with the times that tell one punch from the next. */
export function timedShift(world: World, member: Member, day: string): TodayShift | undefined {
  const begun = nightBegun(world, member, day)?.shift
  if (begun && groupOn(world, member, day)) return restOfNight(world, member, day, begun)
  const shift = shiftOn(world, member, day)
  if (!shift) return undefined
  const { id, section_type, serious_late_time, absent_time } = shift
  const section = shift.section.map((period, index): TimedSection => {
    const { start, end } = periodTimes(day, period)
    const next = shift.section[index + 1]
    const turn = dateTimeText(middle(start, end))
    const last = next ? middle(end, periodTimes(day, next).start) : latestEnd(world, member, day, end)
    return {
      ...period,
      section_type,
      end_time_begin: turn,
      end_time_after: dateTimeText(last),
      start_time_after: turn,
    }
  })
  return { id, section_type, serious_late_time, absent_time, section }
}

/** A night belongs to the day on which it began, until its end can no longer be punched. */
export function dayAt(world: World, member: Member, time: number): string {
  const today = dateText(time)
  const yesterday = dayAfter(today, -1)
  const end = timedShift(world, member, yesterday)?.section.at(-1)?.end_time_after
  return end && time <= timeOf(end) ? yesterday : today
}

export const punchesOn = (world: World, { userId, companyId }: Member, day: string) =>
  world.punches.filter((held) => held.userId === userId && held.companyId === companyId && held.day === day)

export function shiftText({ name, section }: HeldShift): string {
  const times = section.map(
    ({ start_time, end_time, end_across }) => `${start_time}-${end_across ? '次日' : ''}${end_time}`,
  )
  return `${name} ${times.join('、')}`
}

/** What the day's shift is called. */
export function ruleOn(world: World, member: Member, day: string): string {
  if (!groupOn(world, member, day)) return '未加入考勤组'
  const shift = shiftOn(world, member, day)
  return shift ? shiftText(shift) : '今日休息'
}

/** A line for each shift of a group, with its weekdays. */
export function workingTimes({ shifts }: AttendPlan, group: HeldGroup): string[] {
  return shifts.flatMap((shift) => {
    const days = DAYS.filter((day) => group[day] === shift.id)
    return days.length > 0 ? [`周${days.map((day) => WEEKDAYS[day]).join('、')}：${shiftText(shift)}；`] : []
  })
}

// Which shift somebody has on a day, and which day a moment belongs to.
import type { TimedSection, TodayShift } from '@/server/types'
import { periodTimes } from '../../../src/features/attendance/rules/periods.ts'
import { DAYS, WEEKDAYS } from '../../../src/features/attendance/rules/weekdays.ts'
import { DAY, dateText, HOUR, SECOND, timeOf } from '../../../src/lib/time.ts'
import { dateTimeText, type World } from '../../world.ts'
import type { Membership } from '../companies/world.ts'
import type { AttendPlan, HeldGroup, HeldShift } from './world.ts'

export type Member = Pick<Membership, 'userId' | 'companyId'>

const FROM_SUNDAY = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const
/** The last end of a shift can be punched for so long: after a night, or after the midnight that follows a day. */
const LATEST_END = 4 * HOUR

export const dayAfter = (day: string, days = 1) => dateText(timeOf(`${day} 12:00`) + days * DAY)

/** What holds at a moment, or at the end of a day. */
export function planAt(world: World, companyId: string, moment: string): AttendPlan | undefined {
  return world.attendPlans.filter((plan) => plan.companyId === companyId && plan.from <= moment).at(-1)
}

const ownGroup = (plan: AttendPlan | undefined, { userId }: Member) =>
  plan?.groups.find(({ userIds }) => userIds.includes(userId))

function ownShift(plan: AttendPlan | undefined, member: Member, day: string): HeldShift | undefined {
  const id = ownGroup(plan, member)?.[FROM_SUNDAY[new Date(timeOf(day)).getDay()] ?? 'sunday']
  return plan?.shifts.find((shift) => shift.id === id)
}

/** What counts for somebody's day. Whoever has begun a night ends it as it was, whatever is settled meanwhile. */
export function planOn(world: World, member: Member, day: string): AttendPlan | undefined {
  const endOfDay = `${day} 24`
  const plan = planAt(world, member.companyId, endOfDay)
  const first = punchesOn(world, member, day)[0]?.record
  const begunAt = first ? dateTimeText(first.clock_time * SECOND) : endOfDay
  const begun = begunAt < endOfDay ? planAt(world, member.companyId, begunAt) : plan
  return ownShift(begun, member, day)?.section.at(-1)?.end_across ? begun : plan
}

export const groupOn = (world: World, member: Member, day: string): HeldGroup | undefined =>
  ownGroup(planOn(world, member, day), member)

const shiftOn = (world: World, member: Member, day: string) =>
  ownShift(planOn(world, member, day), member, day)

/** The break within a day's only period. In a night it may come after midnight. */
export function restOn(
  world: World,
  member: Member,
  day: string,
): ReturnType<typeof periodTimes> | undefined {
  const { section = [], is_rest_time, rest_time_start, rest_time_end } = shiftOn(world, member, day) ?? {}
  if (!is_rest_time || section.length > 1 || !rest_time_start || !rest_time_end) return undefined
  const isNextDay = rest_time_start < (section[0]?.start_time ?? '')
  const times = { start_time: rest_time_start, end_time: rest_time_end }
  return periodTimes(isNextDay ? dayAfter(day) : day, times)
}

const middle = (a: number, b: number) => Math.floor((a + b) / 2 / SECOND) * SECOND

/** Until when a day's last end can be punched. Whoever comes later, comes for their next shift. */
function latestEnd(world: World, member: Member, day: string, end: number): number {
  const nextDay = dayAfter(day)
  const starts = shiftOn(world, member, nextDay)?.section.map((held) => periodTimes(nextDay, held).start)
  // Nobody can begin a period while the night before it still lasts.
  const next = starts?.find((start) => start >= end) ?? Infinity
  const from = Math.max(end, Math.min(timeOf(`${nextDay} 00:00`), next - LATEST_END))
  return Math.min(from + LATEST_END, middle(from, next))
}

/** A day's shift as the phones get it, with the times that tell one punch from the next. */
export function timedShift(world: World, member: Member, day: string): TodayShift | undefined {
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

/** Until when a punch counts for a day. One of rest is over at midnight, or sooner if the next shift begins then. */
function endOfDay(world: World, member: Member, day: string): number {
  const end = timedShift(world, member, day)?.section.at(-1)?.end_time_after
  const midnight = timeOf(`${dayAfter(day)} 00:00`)
  return end ? timeOf(end) : Math.min(latestEnd(world, member, day, timeOf(`${day} 00:00`)), midnight - 1)
}

/** A night belongs to the day on which it began, and the minutes before a shift at midnight to the next day. */
export function dayAt(world: World, member: Member, time: number): string {
  const today = dateText(time)
  const days = [dayAfter(today, -1), today]
  return days.find((day) => time <= endOfDay(world, member, day)) ?? dayAfter(today)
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

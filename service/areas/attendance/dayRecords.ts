// What the phones get of somebody's day: its shift, and the punches that were made or made up.
import type { DayAttendance, ListedPunch, PunchKind } from '@/server/types'
import { disposeAttendance, isMissing } from '../../../src/features/attendance/rules/timeline.ts'
import { HOUR, MINUTE, SECOND } from '../../../src/lib/time.ts'
import type { World } from '../../world.ts'
import { groupOn, punchesOn, restOn, ruleOn, timedShift, type Member } from './days.ts'
import { madeUpPunches } from './repairs.ts'

type Punches = Partial<Record<`${PunchKind}${number}`, ListedPunch>>

const minutesOf = ({ clock_time }: ListedPunch) => Math.floor((clock_time * SECOND) / MINUTE)

/** In minutes, without the pauses between the periods, and without the break. */
function workOf(punches: Punches, rest = { start: 0, end: 0 }): number {
  return [1, 2, 3].reduce((sum, number) => {
    const [start, end] = [punches[`start${number}`], punches[`end${number}`]]
    if (!start || !end) return sum
    const [from, to] = [minutesOf(start), minutesOf(end)]
    const pause = Math.min(to, rest.end / MINUTE) - Math.max(from, rest.start / MINUTE)
    return sum + Math.max(to - from - Math.max(pause, 0), 0)
  }, 0)
}

export const hours = (minutes: number) => Math.round((minutes * MINUTE * 10) / HOUR) / 10

interface DayRecord extends DayAttendance {
  list: Punches
}

export function dayRecord(
  world: World,
  member: Member,
  day: string,
): DayRecord & { work: number; isRest: boolean } {
  const [shift, group] = [timedShift(world, member, day), groupOn(world, member, day)]
  const list: Punches = {}
  for (const { record } of punchesOn(world, member, day))
    list[`${record.from_type}${record.number}`] = { ...record, is_repair: 0 }
  Object.assign(list, madeUpPunches(world, member, day))
  const work = workOf(list, restOn(world, member, day))
  const held: DayRecord = {
    section: shift?.section ?? [],
    sign: '',
    section_type: shift?.section_type ?? 0,
    group_id: (shift && group?.id) ?? '',
    week: { date_time: day },
    list,
    rule: ruleOn(world, member, day),
    num: Object.keys(list).length,
    work_t: hours(work),
  }
  const isIrregular = disposeAttendance(held, world.now()).some(
    (entry) => isMissing(entry) || (!entry.is_repair && (entry.is_late || entry.is_early)),
  )
  return { ...held, sign: isIrregular ? 1 : 0, work, isRest: Boolean(group) && !shift }
}

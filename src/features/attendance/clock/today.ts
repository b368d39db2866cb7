import { dateText, SECOND } from '@/lib'
import type { AttendToday, ClockRecord, OwnGroup, TodayShift } from '@/server'
import { judgedPunch, type Day } from '../rules/punches'

/** The day of the signed-in member. Somebody without a group has no shift either. */
export interface Today extends Day {
  group?: OwnGroup
  shift?: TodayShift
  text_list: AttendToday['text_list']
}

const orNothing = <Held extends object>(held: Held | [] | '') =>
  held && !Array.isArray(held) ? held : undefined

export function readToday({ group, shift, clock, text_list }: AttendToday): Today {
  const own = orNothing(group)
  return { group: own, shift: own && orNothing(shift), clock, text_list }
}

/** The same punch under the present shift. It stays as it is where its period has gone. */
export function judgedAnew(punch: ClockRecord, day: Today): ClockRecord {
  const section = day.shift?.section.find(({ number }) => number === punch.number)
  return day.shift && !section ? punch : judgedPunch(punch, section, day)
}

export function isSamePunch(a: ClockRecord, b: ClockRecord): boolean {
  return a.clock_time === b.clock_time && a.from_type === b.from_type && a.section_id === b.section_id
}

/** Both are for the same end of the same period. */
export function isSameTurn(a: ClockRecord, b: ClockRecord): boolean {
  const dayOf = ({ clock_time }: ClockRecord) => dateText(clock_time * SECOND)
  return a.from_type === b.from_type && a.section_id === b.section_id && dayOf(a) === dayOf(b)
}

export function withPunch<Held extends Day>(day: Held, punch: ClockRecord): Held {
  return day.clock.some((held) => isSamePunch(held, punch)) ? day : { ...day, clock: [...day.clock, punch] }
}

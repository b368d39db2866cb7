import { dateText, SECOND } from '@/lib'
import type { AttendToday, ClockRecord, OwnGroup, TimedSection, TodayShift } from '@/server'
import { judgePost, type Day } from '../rules/punches'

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

type Punch = Pick<
  ClockRecord,
  'user_id' | 'from_type' | 'clock_time' | 'address' | 'latitude' | 'longitude' | 'type'
>

/** A punch as the day judges it. Without a group, and on a day of rest, it belongs to no period. */
export function judgedPunch(punch: Punch, section: TimedSection | undefined, day: Today): ClockRecord {
  const { user_id, from_type, clock_time, address, latitude, longitude, type } = punch
  const { group, shift } = day
  const made = { clock_time, address, latitude, longitude, type }
  if (!group || !shift || !section) return { user_id, number: 1, from_type, ...made }
  return {
    user_id,
    shift,
    number: section.number,
    group_id: group.id,
    group_name: group.group_name,
    shift_id: shift.id,
    section_id: section.id,
    section_time: from_type === 'start' ? section.start_time : section.end_time,
    from_type,
    ...made,
    ...judgePost(from_type, section, shift, clock_time * SECOND),
    section_type: shift.section_type,
  }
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

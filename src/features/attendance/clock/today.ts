import type { Position } from '@/device'
import { attendRequests, type AttendToday, type ClockRecord, type OwnGroup, type TodayShift } from '@/server'
import { pointInsideCircle } from '../rules/places'
import { duePunch, type Day } from '../rules/punches'
import type { Place } from './usePosition'

/** The day of the signed-in member. Somebody without a group has no shift either. */
export interface Today extends Day {
  group?: OwnGroup
  shift?: TodayShift
  text_list: AttendToday['text_list']
}

const orNothing = <Held extends object>(held: Held | [] | '') =>
  held && !Array.isArray(held) ? held : undefined

/** Set `showLoading` if the user waits for the answer. */
export async function fetchToday(showLoading?: boolean): Promise<Today> {
  const { group, shift, clock, text_list } = (await attendRequests.fetchToday(undefined, { showLoading }))
    .data
  const own = orNothing(group)
  return { group: own, shift: own && orNothing(shift), clock, text_list }
}

/** Whether the position is in no place of the group. Without a group, there are no places to be outside of. */
export function isOutside(day?: Today, position?: Position): boolean {
  const places = day?.group?.location
  return places !== undefined && !places.some((held) => position && pointInsideCircle(position, held))
}

/** Who has tapped, when and where. */
export interface Tap extends Pick<ClockRecord, 'user_id' | 'clock_time'> {
  place: Place
}

export const madeBy = ({ place, ...tap }: Tap, day: Today) =>
  ({ ...tap, ...place, type: isOutside(day, place) ? 2 : 1 }) as const

/** The punch that a tap makes. After the last period, there is none. */
export const dueFor = (tap: Tap, day: Today) => duePunch(day, madeBy(tap, day))

import { watch, type Ref } from 'vue'
import type { Position } from '@/device'
import { dateText } from '@/lib'
import { attendRequests, type AttendToday, type OwnGroup } from '@/server'
import { inBackground, keepPageOpen, onOutdated } from '@/shell'
import { useLoad } from '@/widgets'
import { pointInsideCircle } from '../rules/places'
import type { Day } from '../rules/punches'

/** The day of the signed-in member. Somebody without a group has no shift either. */
export interface Today extends Day {
  group?: OwnGroup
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

/** The day that the page shows. */
export function useToday(now: Readonly<Ref<number>>) {
  const { data: today, refresh } = useLoad(() => fetchToday())

  /** The user does not wait for the answer, so a failure is not shown. */
  const refreshDay = () => void inBackground(refresh)

  /** Loads the day again while the user waits: they may have punched on another phone, or the shift may have changed. */
  const waitForDay = async () => (today.value = await keepPageOpen(() => fetchToday(true)))

  /** What was loaded no longer counts. A tap waits until the day is there again. */
  function forgetDay(): void {
    today.value = undefined
    refreshDay()
  }
  watch(() => dateText(now.value), forgetDay)
  // After a failed save, the server may have a punch that the page does not show.
  onOutdated(forgetDay)

  return { today, refreshDay, waitForDay }
}

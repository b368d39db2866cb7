// When a shift's periods start and end. The button, the strip, the statistics and the local service all ask here.
import type { ShiftSection, TimedSection } from '@/server/types'
import { DAY, dateText, getLocalTime, SECOND, timeOf } from '../../../lib/time.ts'

type Times = Pick<ShiftSection, 'start_time' | 'end_time'> & Partial<ShiftSection>

/** In ms, for the shift of `day`. */
export function periodTimes(day: string, { start_time, end_time, start_across, end_across }: Times) {
  const timeOn = (time: string, isNextDay = 0) => timeOf(`${day} ${time}`) + isNextDay * DAY
  return { start: timeOn(start_time, start_across), end: timeOn(end_time, end_across) }
}

/** The day on which the shift with these periods begins. Without a shift, that of `now`. */
export function shiftDay([first]: readonly TimedSection[], now: number): string {
  if (!first?.end_time_begin) return dateText(now)
  const turn = timeOf(first.end_time_begin)
  const dayBefore = dateText(turn - DAY)
  return turn <= periodTimes(dayBefore, first).end ? dayBefore : dateText(turn)
}

/** Whether the phone is days behind, as after its battery was empty. The shift then seems to begin later than today in China. */
export function isDateWrong(section: readonly TimedSection[], now: number): boolean {
  const day = shiftDay(section, now)
  const [first] = section
  return (
    first !== undefined && day > getLocalTime(now / SECOND) && periodTimes(day, first).start - now > DAY / 2
  )
}

// When a shift's periods start and end. The button, the strip, the statistics and the local service all ask here.
import type { ShiftSection, TimedSection } from '@/server/types'
import { DAY, dateText, timeOf } from '../../../lib/time.ts'

type Times = Pick<ShiftSection, 'start_time' | 'end_time'> & Partial<ShiftSection>

/** In ms, for the shift of `day`. */
export function periodTimes(day: string, { start_time, end_time, start_across, end_across }: Times) {
  const timeOn = (time: string, isNextDay = 0) => timeOf(`${day} ${time}`) + isNextDay * DAY
  return { start: timeOn(start_time, start_across), end: timeOn(end_time, end_across) }
}

/** The day to which the shift with these periods belongs: today, tomorrow, or yesterday if the shift lasts past midnight. */
export function shiftDay(section: readonly TimedSection[], now: number): string {
  const today = dateText(now)
  const [first] = section
  if (!first) return today
  const turn = timeOf(first.end_time_begin)
  const days = [today, dateText(now - DAY), dateText(now + DAY)]
  return (
    days.find((day) => {
      const { start, end } = periodTimes(day, first)
      return start <= turn && turn <= end
    }) ?? today
  )
}

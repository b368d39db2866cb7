// Which punch is due, and how it is judged. `now` is the device's time in ms, cut to whole seconds.
import { clockText, MINUTE, SECOND, timeOf } from '../../../lib/time.ts'
import type { ClockRecord, OwnGroup, PunchKind, TimedSection, TodayShift } from '@/server/types'
import { periodTimes, shiftDay } from './periods.ts'

/** Without a group, and on a day of rest, there is no shift. */
export interface Day {
  shift?: TodayShift
  /** The oldest first. */
  clock: readonly ClockRecord[]
}

const isOver = ({ end_time_after }: Partial<TimedSection>, now: number) =>
  Boolean(end_time_after) && now > timeOf(end_time_after ?? '')

/** The punches of a period. A punch from another shift, or from before there was a shift, counts by its number. */
function punchesIn({ id, number }: TimedSection, { section }: TodayShift, clock: readonly ClockRecord[]) {
  const isForeign = ({ section_id }: ClockRecord) => !section.some((held) => held.id === section_id)
  return clock.filter((punch) => punch.section_id === id || (isForeign(punch) && punch.number === number))
}

/** The period and the kind of the next punch. After the last period, and without a shift, there is no period. */
export function judge({ shift, clock }: Day, now: number): { section?: TimedSection; from_type: PunchKind } {
  if (!shift) return { from_type: clock.length > 0 ? 'end' : 'start' }
  const sections = shift.section
  const last = sections.filter((section) => punchesIn(section, shift, clock).length > 0).at(-1)
  if (last && !isOver(last, now)) return { section: last, from_type: 'end' }

  const day = shiftDay(sections, now)
  const open = sections.slice(last ? sections.indexOf(last) + 1 : 0)
  const section = open.find((held) => now < periodTimes(day, held).end || !isOver(held, now))
  if (!section) return { from_type: last ? 'start' : 'end' }
  // If the start was missed, the next punch is the end of the period, even if earlier periods have punches.
  const { start, end } = periodTimes(day, section)
  const isStart = now <= start || (now < end && now <= timeOf(section.end_time_begin))
  return { section, from_type: isStart ? 'start' : 'end' }
}

type Judgement = Required<Pick<ClockRecord, 'is_late' | 'late_time' | 'is_early' | 'early_time'>>

const minutesIn = (duration: number) => String(Math.round(duration / MINUTE))

function latenessOf(late: number, { serious_late_time, absent_time }: TodayShift): 1 | 2 | 3 {
  if (absent_time > 0 && late >= absent_time * MINUTE) return 3
  return serious_late_time > 0 && late >= serious_late_time * MINUTE ? 2 : 1
}

export function judgePost(
  from_type: PunchKind,
  section: TimedSection,
  shift: TodayShift,
  now: number,
): Judgement {
  const { start, end } = periodTimes(shiftDay(shift.section, now), section)
  const inTime: Judgement = { is_late: 0, late_time: 0, is_early: 0, early_time: 0 }
  if (from_type === 'end')
    return now < end ? { ...inTime, is_early: 1, early_time: minutesIn(end - now) } : inTime
  const late = now - start
  return late > MINUTE ? { ...inTime, is_late: latenessOf(late, shift), late_time: minutesIn(late) } : inTime
}

/** Who has tapped, when and where. */
export type Tap = Pick<ClockRecord, 'user_id' | 'clock_time' | 'address' | 'latitude' | 'longitude' | 'type'>

/** A punch as the day judges it. Without a group, and on a day of rest, it belongs to no period. */
export function judgedPunch(
  { user_id, clock_time, address, latitude, longitude, type }: Tap,
  from_type: PunchKind,
  section: TimedSection | undefined,
  { group, shift }: { group?: Pick<OwnGroup, 'id' | 'group_name'>; shift?: TodayShift },
): ClockRecord {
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
    outside_remark: '',
    outside_image: '',
    ...judgePost(from_type, section, shift, clock_time * SECOND),
    section_type: shift.section_type,
  }
}

/** The punch that a tap makes. After the last period, there is none. */
export function duePunch(day: Day & { group?: OwnGroup }, tap: Tap): ClockRecord | undefined {
  const { section, from_type } = judge(day, tap.clock_time * SECOND)
  return day.shift && !section ? undefined : judgedPunch(tap, from_type, section, day)
}

const turnOf = ({ shift, number, from_type, clock_time }: ClockRecord) =>
  [shiftDay(shift?.section ?? [], clock_time * SECOND), number, from_type].join()

/** Whether both punches are for the same start or end of a period. */
export const isSameTurn = (one?: ClockRecord, other?: ClockRecord) =>
  (one && turnOf(one)) === (other && turnOf(other))

/** The title of the pop-up that asks to confirm a punch. A punch in time needs no pop-up. */
export function popTitleOf({ is_late, is_early }: Partial<Judgement>): string | undefined {
  if (is_late) return is_late === 3 ? '旷工打卡' : '迟到打卡'
  return is_early ? '早退打卡' : undefined
}

/** A period with its punches, as the strip shows it. Without a shift, the entry has nothing but punches. */
export interface SectionEntry extends Partial<TimedSection> {
  /** When its start and its end were punched: "hh:mm". */
  cardS?: string
  cardE?: string
  is_late?: ClockRecord['is_late']
  is_early?: ClockRecord['is_early']
  stype?: ClockRecord['type']
  etype?: ClockRecord['type']
}

function entryOf(clock: readonly ClockRecord[], section: Partial<TimedSection> = {}): SectionEntry {
  const lastOf = (kind: PunchKind) => clock.filter(({ from_type }) => from_type === kind).at(-1)
  const [start, end] = [lastOf('start'), lastOf('end')]
  return {
    ...section,
    ...(start && {
      cardS: clockText(start.clock_time * SECOND),
      is_late: start.is_late,
      stype: start.type,
      start_time: start.section_time ?? section.start_time,
    }),
    ...(end && {
      cardE: clockText(end.clock_time * SECOND),
      is_early: end.is_early,
      etype: end.type,
      end_time: end.section_time ?? section.end_time,
    }),
  }
}

export function sectionShowFun({ shift, clock }: Day): SectionEntry[] {
  if (!shift) return clock.length > 0 ? [entryOf(clock)] : []
  return shift.section.map((section) => entryOf(punchesIn(section, shift, clock), section))
}

/** The start was missed. */
export function startIsupdate({ cardS, end_time_begin }: SectionEntry, now: number): boolean {
  return !cardS && Boolean(end_time_begin) && now > timeOf(end_time_begin ?? '')
}

/** The end was missed, and can still be added: until the next period starts, if there is one. */
export function endIsupdate(
  entry: SectionEntry,
  next: TimedSection | undefined,
  shift: TodayShift,
  now: number,
): boolean {
  if (entry.cardE || !isOver(entry, now)) return false
  return !next || now < periodTimes(shiftDay(shift.section, now), next).start
}

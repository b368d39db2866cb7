import { expect, test, vi } from 'vitest'
import { SECOND, timeOf } from '@/lib'
import type { ClockRecord, PunchKind, TimedSection, TodayShift } from '@/server'
import { isDateWrong } from './periods'
import { endIsupdate, judge, judgePost, popTitleOf, sectionShowFun, startIsupdate } from './punches'

type Windows = [start: string, end: string, begin: string, after: string, flags?: [0 | 1, 0 | 1]]

const NO_FLAGS: [0, 0] = [0, 0]

/** Windows are "DD hh:mm" in May 2026. */
function shiftOf(...periods: Windows[]): TodayShift {
  const window = (text: string) => `2026-05-${text}:00`
  const section = periods.map(
    ([start_time, end_time, begin, after, [start_across, end_across] = NO_FLAGS], index): TimedSection => ({
      id: `s${index + 1}`,
      number: index + 1,
      section_type: periods.length,
      start_time,
      end_time,
      start_across,
      end_across,
      end_time_begin: window(begin),
      end_time_after: after && window(after),
    }),
  )
  return { id: 'shift', section_type: periods.length, serious_late_time: 10, absent_time: 30, section }
}

const DAY = shiftOf(['09:00', '18:00', '20 13:30', '20 23:59'])
const SHIFTS = {
  day: DAY,
  'day without thresholds': { ...DAY, serious_late_time: 0, absent_time: 0 },
  'four punches': shiftOf(
    ['08:00', '12:00', '20 10:00', '20 12:30'],
    ['13:00', '17:00', '20 15:00', '20 23:59'],
  ),
  'six punches': shiftOf(
    ['06:00', '09:00', '20 07:30', '20 09:30'],
    ['10:00', '12:00', '20 11:00', '20 12:30'],
    ['13:00', '17:00', '20 15:00', '20 23:59'],
  ),
  night: shiftOf(['22:00', '06:00', '21 02:00', '21 10:00', [0, 1]]),
  'two halves of a night': shiftOf(
    ['20:00', '23:30', '20 21:45', '21 00:15'],
    ['01:00', '05:00', '21 03:00', '21 09:00', [1, 1]],
  ),
  none: undefined,
}
type Name = keyof typeof SHIFTS
type Shift = Exclude<Name, 'none'>

const at = (text: string) => timeOf(`2026-05-${text.length > 8 ? text : `${text}:00`}`)
const punches = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((id) => ({ section_id: id.slice(0, 2), from_type: id.slice(2) }) as ClockRecord)

test.each<[string, Name, string, string, string]>([
  ['before the start', 'day', '', '20 08:00', 's1 start'],
  ['until the middle of the period', 'day', '', '20 13:30', 's1 start'],
  ['behind the middle', 'day', '', '20 13:31', 's1 end'],
  ['at the end', 'day', '', '20 18:00', 's1 end'],
  ['after the start', 'day', 's1start', '20 09:01', 's1 end'],
  ['after the end, which may be updated', 'day', 's1start s1end', '20 18:30', 's1 end'],
  ['a morning without punches is over', 'four punches', '', '20 12:31', 's2 start'],
  ['the morning is over', 'four punches', 's1start', '20 12:31', 's2 start'],
  ["the morning's end was added after lunch", 'four punches', 's1start s2start s1end', '20 17:05', 's2 end'],
  ['the second of three was missed', 'six punches', 's1start s1end', '20 12:45', 's3 start'],
  ['a shift that has changed since', 'four punches', 'x9start', '20 07:50', 's1 start'],
  ['the night begins', 'night', '', '20 21:50', 's1 start'],
  ['after midnight, with a missed start', 'night', '', '21 00:30', 's1 start'],
  ['the night ends', 'night', 's1start', '21 06:10', 's1 end'],
  ['the night ends without a start', 'night', '', '21 05:00', 's1 end'],
  ['the second half of a night', 'two halves of a night', 's1start s1end', '21 00:50', 's2 start'],
  ['the last period is over', 'night', 's1start', '21 10:01', 'none start'],
  ['no shift', 'none', '', '20 08:00', 'none start'],
  ['no shift, and a punch', 'none', 's1end', '20 08:00', 'none end'],
])('%s: the next punch', (_, name, clock, now, expected) => {
  const { section, from_type } = judge({ shift: SHIFTS[name], clock: punches(clock) }, at(now))
  expect(`${section?.id ?? 'none'} ${from_type}`).toBe(expected)
})

test.each<[PunchKind, Shift, string, string]>([
  ['start', 'day', '20 08:40:00', '0 0 0 0 in time'],
  ['start', 'day', '20 09:01:00', '0 0 0 0 in time'],
  ['start', 'day', '20 09:01:01', '1 1 0 0 迟到打卡'],
  ['start', 'day', '20 09:01:30', '1 2 0 0 迟到打卡'],
  ['start', 'day', '20 09:10:00', '2 10 0 0 迟到打卡'],
  ['start', 'day', '20 09:29:59', '2 30 0 0 迟到打卡'],
  ['start', 'day', '20 09:30:00', '3 30 0 0 旷工打卡'],
  ['start', 'day without thresholds', '20 12:00:00', '1 180 0 0 迟到打卡'],
  ['end', 'day', '20 17:59:40', '0 0 1 0 早退打卡'],
  ['end', 'day', '20 17:59:30', '0 0 1 1 早退打卡'],
  ['end', 'day', '20 18:00:00', '0 0 0 0 in time'],
  ['start', 'night', '20 22:05:00', '1 5 0 0 迟到打卡'],
  ['start', 'night', '21 00:30:00', '3 150 0 0 旷工打卡'],
  ['end', 'night', '21 05:50:00', '0 0 1 10 早退打卡'],
  ['end', 'night', '21 06:10:00', '0 0 0 0 in time'],
])('the %s of the shift "%s" at %s: %s', (from_type, name, now, expected) => {
  const shift = SHIFTS[name]
  const section = shift.section[0] as TimedSection
  const judgement = judgePost(from_type, section, shift, at(now))
  expect([...Object.values(judgement), popTitleOf(judgement) ?? 'in time'].join(' ')).toBe(expected)
})

test.each<[Shift, string, string, string]>([
  // The starts that were missed, and the ends that can be added.
  ['four punches', '20 10:00', '', ''],
  ['four punches', '20 10:01', 's1', ''],
  ['four punches', '20 12:31', 's1', 's1'],
  ['four punches', '20 13:00', 's1', ''],
  ['night', '20 23:00', '', ''],
  ['night', '21 02:01', 's1', ''],
  ['night', '21 10:01', 's1', 's1'],
])('the shift "%s" at %s misses the starts "%s" and the ends "%s"', (name, now, starts, ends) => {
  const shift = SHIFTS[name]
  const entries = sectionShowFun({ shift, clock: [] })
  const idsOf = (found: typeof entries) => found.map(({ id }) => id).join()
  expect(idsOf(entries.filter((entry) => startIsupdate(entry, at(now))))).toBe(starts)
  expect(
    idsOf(entries.filter((entry, index) => endIsupdate(entry, shift.section[index + 1], shift, at(now)))),
  ).toBe(ends)
})

test.each<[string, string, boolean]>([
  ['after an extra night, in the morning before the next one', '20 06:10', false],
  ['on a phone that is a day behind', '19 21:50', true],
])('the date of a night shift, %s', (_, now, isWrong) => {
  expect(isDateWrong(SHIFTS.night.section, at(now))).toBe(isWrong)
})

test('a phone abroad has the right date when work ends there after midnight in China', () => {
  vi.stubEnv('TZ', 'Africa/Lagos')
  const isWrong = isDateWrong(SHIFTS.day.section, at('19 17:30'))
  vi.unstubAllEnvs()
  expect(isWrong).toBe(false)
})

test('an entry shows the last punch of each kind, and when that was due', () => {
  const punch = (from_type: PunchKind, time: string, own: Partial<ClockRecord>) =>
    ({ section_id: 's1', from_type, clock_time: at(time) / SECOND, type: 1, ...own }) as ClockRecord
  const clock = [
    punch('start', '20 08:50', { is_late: 0, section_time: '08:55' }),
    punch('end', '20 17:00', { is_early: 1 }),
    punch('end', '20 18:20', { is_early: 0, type: 2 }),
  ]
  expect(sectionShowFun({ shift: DAY, clock })).toMatchObject([
    {
      cardS: '08:50',
      start_time: '08:55',
      stype: 1,
      cardE: '18:20',
      is_early: 0,
      etype: 2,
      end_time: '18:00',
    },
  ])
  expect(sectionShowFun({ clock })).toMatchObject([{ cardS: '08:50', cardE: '18:20' }])
  expect(sectionShowFun({ clock: [] })).toEqual([])
})

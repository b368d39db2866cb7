import { expect, test } from 'vitest'
import { timeOf } from '@/lib'
import type { DayAttendance, ListedPunch, TimedSection } from '@/server'
import { disposeAttendance, isMissing } from './timeline'

const period = (start_time: string, end_time: string, start_time_after: string, end_across: 0 | 1 = 0) =>
  ({ start_time, end_time, start_across: 0, end_across, start_time_after }) as TimedSection
const HALVES = [
  period('08:00', '12:00', '2026-05-20 10:00:00'),
  period('13:00', '17:00', '2026-05-20 15:00:00'),
]
const NIGHT = [period('22:00', '06:00', '2026-05-21 02:00:00', 1)]
const punch = (name: string) => ({
  [name]: { from_type: name.slice(0, -1), section_time: name } as ListedPunch,
})

test.each<[string, Partial<DayAttendance>, string, string]>([
  ['a day gone by', { section: HALVES }, '21 09:00', '-08:00 -12:00 -13:00 -17:00'],
  ['before the window of the start', { section: HALVES }, '20 10:00', ''],
  ['behind the window', { section: HALVES }, '20 10:01', '-08:00'],
  ['an end is missed at once', { section: HALVES, list: punch('start1') }, '20 12:01', 'start1 -12:00'],
  ['a day to come', { section: HALVES }, '19 09:00', ''],
  ['a list that is no record', { section: HALVES, list: [{} as ListedPunch] }, '21 09:00', ''],
  ['a day of rest with punches', { group_id: '', section_type: 0, list: punch('end1') }, '21 09:00', 'end1'],
  ['a night that has just begun', { section: NIGHT, list: punch('start1') }, '20 22:10', 'start1'],
  ['a night after midnight', { section: NIGHT, list: punch('start1') }, '21 05:59', 'start1'],
  ['a night that is over', { section: NIGHT, list: punch('start1') }, '21 06:01', 'start1 -06:00'],
])('%s shows what was punched and missed', (_, own, now, expected) => {
  const day: DayAttendance = {
    week: { date_time: '2026-05-20' },
    section_type: own.section?.length ?? 0,
    group_id: '5',
    list: [],
    sign: 0,
    rule: '',
    num: 0,
    work_t: 0,
    ...own,
  }
  const entries = disposeAttendance(day, timeOf(`2026-05-${now}`))
  expect(entries.map((entry) => (isMissing(entry) ? '-' : '') + (entry.section_time ?? '')).join(' ')).toBe(
    expected,
  )
})

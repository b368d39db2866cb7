import { expect, test } from 'vitest'
import type { AttendShift } from '@/server'
import { faultOf, mergeShift, newShift, readShift, toForm, type ShiftDraft } from './shift'

/** With its points in order. The last of them may lie on the next day. */
function shift(text: string, own: Partial<ShiftDraft> = {}): ShiftDraft {
  const times = text.split(' ')
  const points = newShift().points.map((point, index) => {
    const { [index]: time = '', [0]: first = '' } = times
    return { ...point, time, across: time && time < first ? 1 : 0 } as const
  })
  return { ...newShift(), name: '白班', periods: times.length / 2, points, ...own }
}

test.each<[string, [own: ShiftDraft, present: ShiftDraft], string]>([
  ['of another point', [shift('08:00 18:00'), shift('09:00 19:00')], '08:00 19:00'],
  ['over midnight', [shift('20:00 06:00'), shift('09:00 18:00')], '20:00 06:00'],
  ['of another period', [shift('09:00 12:00 14:00 18:00'), shift('08:30 18:00')], '08:30 12:00 14:00 18:00'],
  ['that leaves no room is set again', [shift('12:00 18:00'), shift('09:00 11:30')], '12:00 '],
])('a time %s', (_, [own, present], times) => {
  const merged = mergeShift({ loaded: shift('09:00 18:00'), own, present })
  const points = toForm(merged).section.flatMap(({ start_time, end_time }) => [start_time, end_time])
  expect([points.join(' '), faultOf(merged) === undefined]).toEqual([times, !times.endsWith(' ')])
})

test('a rest never ends before it begins', () => {
  const rest = (rest_time_start: string, rest_time_end: string) =>
    shift('09:00 18:00', { rest_time_start, rest_time_end })
  const versions = {
    loaded: rest('12:00', '14:00'),
    own: rest('13:30', '14:00'),
    present: rest('12:00', '13:00'),
  }
  expect(mergeShift(versions)).toEqual(versions.own)
})

test.each([
  [0, '0'],
  [undefined, 1],
])('a shift that counts for %s days is shown with %j', (attend_days, shown) => {
  const stored = { ...toForm(shift('09:00 18:00')), attend_days } as AttendShift
  expect(readShift(stored).attend_days).toBe(shown)
})

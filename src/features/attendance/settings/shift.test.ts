import { expect, test } from 'vitest'
import { mergeData } from '@/saving'
import type { AttendShift } from '@/server'
import { pointsOf } from '../rules/shiftPoints'
import { keyOfShift, newShift, readShift, setPeriods, setPoint, toForm } from './shift'

test.each([
  [0, '0'],
  [undefined, 1],
])('a shift that counts for %s days is shown with %j', (attend_days, shown) => {
  const stored = { ...toForm(newShift()), attend_days } as AttendShift
  expect(readShift(stored).attend_days).toBe(shown)
})

test('what nobody has changed is sent as it was stored', () => {
  const times = { start_time: '08:00', start_across: 0, end_time: '17:00', end_across: 0 }
  const rest = { is_rest_time: 1, rest_time_start: '12:00', rest_time_end: '13:00', work_time: 8 * 60 }
  const stored = { section: [times], ...rest, serious_late_time: 10, absent_time: 60 }
  expect(toForm(readShift({ ...toForm(newShift()), ...stored } as AttendShift))).toMatchObject(stored)
})

test('a period that a shift has no more limits no other, and is blank when it comes back', () => {
  const draft = newShift()
  setPeriods(draft, 2)
  for (const [index, time] of ['08:00', '12:00', '13:00', '17:00'].entries()) setPoint(draft, index, time)
  const stored = { ...toForm(draft), section_type: '1' } as AttendShift
  setPeriods(draft, 1)
  expect(readShift(stored).points).toEqual(draft.points)
  expect(setPoint(draft, 1, '14:00')).toBeUndefined()
  setPeriods(draft, 2)
  expect(draft.points.map(({ time }) => time)).toEqual(['08:00', '14:00', '', '', '', ''])
})

test('a shift that two managers have changed never gets hours that neither of them has set', () => {
  function shift(...times: string[]) {
    const points = pointsOf([]).map((point, index) => ({ ...point, time: times[index] ?? '' }))
    return { ...newShift(), periods: times.length / 2, points }
  }
  const own = shift('09:00', '12:00', '13:30', '18:00')
  const versions = {
    loaded: shift('09:00', '12:00', '14:00', '18:00'),
    own,
    present: shift('09:00', '18:00'),
  }
  expect(mergeData(versions, keyOfShift)).toEqual(own)
})

import { expect, test } from 'vitest'
import { mergeData } from '@/saving'
import type { AttendShift } from '@/server'
import { pointsOf } from '../rules/shiftPoints'
import { keyOfShift, newShift, readShift, toForm } from './shift'

test.each([
  [0, '0'],
  [undefined, 1],
])('a shift that counts for %s days is shown with %j', (attend_days, shown) => {
  const stored = { ...toForm(newShift()), attend_days } as AttendShift
  expect(readShift(stored).attend_days).toBe(shown)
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

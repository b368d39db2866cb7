import { expect, test } from 'vitest'
import { targetSize } from './drawing'

test.each([
  [5000, 833],
  [3999, 799],
  [2000, 666],
  [1000, 500],
  [999, 999],
])('an attachment %i px wide goes up %i px wide, and never without a height', (width, reduced) => {
  expect(targetSize({ width, height: 1 }, 'reduced')).toEqual({ width: reduced, height: 1 })
})

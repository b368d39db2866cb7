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

test('a photo of 24 megapixels shrinks to what an iPhone can draw, or a server has to read, and keeps its shape', () => {
  expect(targetSize({ width: 5712, height: 4284 }, 'whole')).toEqual({ width: 4729, height: 3547 })
  expect(targetSize({ width: 5712, height: 4284 }, 'legible')).toEqual({ width: 2309, height: 1732 })
})

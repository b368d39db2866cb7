import { expect, test } from 'vitest'
import { placeStep } from './placeStep'

test.each([
  [
    'across the whole width',
    [0, 100, 390, 50],
    { highlight: { left: 5, width: 380 }, tip: { left: 5, top: 165 } },
  ],
  ['in the upper right corner', [340, 0, 44, 44], { highlight: { top: 5, height: 39 }, tip: { left: 185 } }],
  ['at the bottom', [20, 750, 100, 50], { highlight: { height: 45 }, tip: { top: 635 }, isAbove: true }],
  ['taller than the screen', [20, 0, 100, 900], { tip: { top: 5 } }],
] as const)('the step for an element %s stays in sight', (_case, [left, top, width, height], place) => {
  expect(placeStep({ left, top, width, height }, 100, { width: 390, height: 800 })).toMatchObject(place)
})

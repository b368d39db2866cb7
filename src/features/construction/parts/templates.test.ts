import { expect, test } from 'vitest'
import { completionOf } from './templates'

test.each([
  [3, '8', 38],
  [12, 10, 120],
  [1, 3, 33],
  ['2.5', 0, 0],
  [0, 4, 0],
  ['', '', 0],
  ['无', 5, 0],
])('%s of %s is %s percent', (finish, plan, percent) => {
  expect(completionOf(finish, plan)).toBe(percent)
})

import { expect, test } from 'vitest'
import { addComma, groupDigits, intCeil } from './numbers'

test.each([
  [0, 0],
  ['-1234.56789', '-1,234.56789'],
  [1234567, '1,234,567'],
])('addComma of %j is %j', (value, text) => {
  expect(addComma(value)).toBe(text)
})

test.each([
  ['', ''],
  [undefined, ''],
  [0, '0'],
  ['1234567.12345', '1,234,567.12345'],
  [0.1234, '0.1234'],
])('groupDigits of %j is %j', (value, text) => {
  expect(groupDigits(value)).toBe(text)
})

test.each([
  [7.5, 0, 7.5],
  [95, 0, 100],
  [1000, 0, 2000],
  [1234.9, 1, 1300],
  [1999, 1, 2000],
  [12, 1, 13],
] as const)('the axis for %d with %i digits kept ends at %d', (value, kept, end) => {
  expect(intCeil(value, kept)).toBe(end)
})

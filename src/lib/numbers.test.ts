import { expect, test } from 'vitest'
import { addComma, groupDigits, intCeil, numberToChinese } from './numbers'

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

test.each([
  [0, '零'],
  [15, '一十五'],
  [1001, '一千零一'],
  [1010, '一千零一十'],
  [20_000, '二万'],
  [10_005, '一万零五'],
  [10_000_001, '一千万零一'],
  [100_000_001, '一亿零一'],
])('%i is %s', (value, text) => {
  expect(numberToChinese(value)).toBe(text)
})

import { expect, test } from 'vitest'
import { decimalMath, moneyFormat, toFixedCopy } from './decimal'

test.each([
  ['add', 0.1, 0.2, undefined, 0.3],
  ['add', 1.005, 0, 2, 1.01],
  ['add', '', '+2.5', undefined, 2.5],
  ['add', 1e-7, 1, undefined, 1.0000001],
  ['sub', '0.3', 0.1, undefined, 0.2],
  ['sub', 0.001, 0.002, 2, 0],
  ['mul', 1.1, 3, undefined, 3.3],
  ['mul', 0.427, 5, 2, 2.14],
  ['div', 0.3, 0.1, undefined, 3],
  ['div', 20.15, 2, 2, 10.08],
  ['div', 1, 0, undefined, NaN],
  ['mul', 'abc', 2, undefined, NaN],
] as const)('%s of %j and %j to %s digits is %d', (operation, a, b, digits, result) => {
  expect(decimalMath[operation](a, b, digits)).toBe(result)
})

test.each([
  [1.005, 2, '1.01'],
  [2.135, 2, '2.14'],
  ['10.075', 2, '10.08'],
  [-1.005, 2, '-1.01'],
  [-0.001, 2, '0.00'],
  ['', 2, '0.00'],
  ['90071992547409.935', 2, '90071992547409.94'],
  [2.5, 0, '3'],
])('toFixedCopy of %j to %i digits is %s', (value, digits, text) => {
  expect(toFixedCopy(value, digits)).toBe(text)
})

test.each([
  [1234.5, undefined, '1,234.50'],
  [1234, undefined, '1,234.00'],
  [-1234567.005, undefined, '-1,234,567.01'],
  [1234.567, 3, '1,234.567'],
  [1234.5, 3, '1,234.50'],
  [1.23456, 5, '1.235'],
  [1234.5, 0, '1,235'],
  [0.25, 1, '0.30'],
  ['abc', undefined, '0.00'],
])('moneyFormat of %j to %s digits is %s', (value, digits, text) => {
  expect(moneyFormat(value, digits)).toBe(text)
})

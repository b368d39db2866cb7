import { expect, test } from 'vitest'
import { addsUp, taxSplit } from './taxSplit'

test.each([
  ['113.00', '13', '100.00', '13.00'],
  ['0.10', '13.00', '0.09', '0.01'],
  ['100.00', '3.5', '96.62', '3.38'],
  ['100.00', '0.00', '100.00', '0.00'],
  ['100.00', '', '100.00', '0.00'],
])('%s with %s%% is %s and a tax of %s', (amount, rate, net, tax) => {
  expect(taxSplit(amount, rate)).toEqual({ net, tax })
  expect(addsUp(amount, net, tax)).toBe(true)
})

test.each(['', '0.00', 'abc'])('an amount of "%s" is not split', (amount) =>
  expect(taxSplit(amount, '13')).toBeUndefined(),
)

test.each([
  ['2.29', '2.03', '0.26', true],
  ['12345678901.23', '12345678901.22', '0.01', true],
  ['2.30', '2.03', '0.26', false],
  ['100', '100', '', false],
  ['', '', '', false],
  ['1', '1', 'x', false],
])('%s is %s and %s: %s', (amount, net, tax, isSum) => {
  expect(addsUp(amount, net, tax)).toBe(isSum)
})

import { expect, test } from 'vitest'
import { isArraysAreEqual, isNumeric, withoutNulls } from './checks'

test.each([
  [[1, [2, 3]], [1, [2, 3]], true],
  [[1], ['1'], false],
  [[{}], [{}], false],
  [[1], [1, 2], false],
])('%j equals %j: %s', (a, b, isEqual) => {
  expect(isArraysAreEqual(a, b)).toBe(isEqual)
})

test('only plainly written numbers are numeric', () => {
  expect([-12.5, '3', '+1', '.5', '1.', '1e3', ''].filter(isNumeric)).toEqual([-12.5, '3'])
})

test('a null says nothing, but is a gap within a list', () => {
  const answer = { count: null, text: '', chart: { title: null, data: [1, null, { value: null }] } }
  expect(withoutNulls(answer)).toStrictEqual({ text: '', chart: { data: [1, null, {}] } })
})

import { expect, test } from 'vitest'
import { scaleOf } from './barScale'

const pair = (value1: string | number, value2?: string | number) => ({ value1, value2 })

test.each([
  ['both values and their sum', [pair(120, 30), pair('80')], 5, [0, 50, 100, 160]],
  ['a step of exactly 2', [pair(0), pair(10)], 6, [0, 2, 4, 6, 8, 11]],
  ['one tick asked for', [pair(120, 30)], 1, [160]],
  ['equal values', [pair(7), pair(7)], 5, [7]],
  ['a loss', [pair(-20), pair(90)], 5, [0, 50, 91]],
  ['a tick that would touch the last one', [pair(0), pair(100.5)], 6, [0, 50, 110]],
  ['nothing', [], 5, []],
])('%s', (_, rows, count, values) => {
  const { end, ticks } = scaleOf(rows, count)
  expect(ticks.map(({ value }) => value)).toEqual(values)
  for (const { value, place } of ticks) expect(place).toBeCloseTo(value / end)
})

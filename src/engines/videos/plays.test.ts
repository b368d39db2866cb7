import { expect, test } from 'vitest'
import { isWatched, secondsOf } from './plays'

test.each([
  ['2:05', 125],
  ['45', 45],
  [45, 45],
  ['1:02:03', 123],
  ['', -1],
  [undefined, -1],
])('%j is %i s long', (duration, seconds) => expect(secondsOf(duration)).toBe(seconds))

test.each([
  ['1:20', 60, 61],
  ['1:00', 30, 31],
  ['0:40', 20, 21],
])('of %s, %i s are not enough and %i s are', (duration, short, long) => {
  expect([short, long].map((elapsed) => isWatched(elapsed, duration))).toEqual([false, true])
})

test('any look counts at a video without a length, and none at one that cannot be read', () => {
  expect([isWatched(0, ''), isWatched(9999, '很长')]).toEqual([true, false])
})

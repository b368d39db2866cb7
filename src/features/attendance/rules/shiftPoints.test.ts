import { expect, test } from 'vitest'
import { placeTime, pointsOf, sectionsOf, workTime, type ShiftPoint } from './shiftPoints'

const NAMES = ['start 1', 'end 1', 'start 2', 'end 2', 'start 3', 'end 3']

/** "08:00 - 13:00": the first end is missing. */
function pointsFrom(text: string): ShiftPoint[] {
  const times = text.split(' ').map((time) => (time === '-' ? '' : time))
  const timeAt = (index: number) => times[index] ?? ''
  return pointsOf(
    [0, 2, 4].map((at) => ({
      number: at / 2 + 1,
      start_time: timeAt(at),
      end_time: timeAt(at + 1),
      start_across: 0,
      end_across: 0,
    })),
  )
}

/** A plus stands behind what lies on the next day. */
const textOf = (points: readonly ShiftPoint[]) =>
  points
    .map(({ time, across }) => `${time || '-'}${across ? '+' : ''}`)
    .join(' ')
    .replace(/( -)+$/, '')

const AFTER_PREVIOUS = '当前设置的时间点必须在上一个节点时间之后'
const BEFORE_NEXT = '当前设置的时间点必须在下一个节点时间之前'

test.each([
  ['22:00', 'end 1', '06:00', '22:00 06:00+'],
  ['09:00', 'end 1', '09:00', '09:00 09:00+'],
  ['09:00 12:00 13:00 18:00', 'end 1', '14:00', BEFORE_NEXT],
  ['09:00 12:00 13:00 18:00', 'end 1', '08:00', BEFORE_NEXT],
  ['09:00 12:00 13:00 18:00', 'end 2', '02:00', '09:00 12:00 13:00 02:00+'],
  ['09:00 12:00 13:00 18:00', 'start 1', '12:00', BEFORE_NEXT],
  ['22:00 02:00 03:00', 'end 2', '02:30', AFTER_PREVIOUS],
  ['22:00 02:00 03:00 06:00', 'end 1', '23:00', '22:00 23:00 03:00+ 06:00+'],
  ['22:00 02:00 03:00 06:00', 'end 1', '03:30', BEFORE_NEXT],
  ['20:00 23:00 01:00 05:00', 'end 1', '00:30', '20:00 00:30+ 01:00+ 05:00+'],
  ['20:00 23:00 01:00 05:00', 'end 1', '02:00', BEFORE_NEXT],
  // No period lasts longer than a day.
  ['22:00 06:00', 'start 1', '05:00', '05:00 06:00'],
  ['22:00 06:00', 'start 1', '07:00', '07:00 06:00+'],
  // A missing point hides none of those around it.
  ['08:00 - 13:00 17:00', 'end 1', '14:00', BEFORE_NEXT],
  ['08:00 - 13:00', 'start 1', '13:30', BEFORE_NEXT],
  // A start at the very time of the end before it would lie on the next day.
  ['08:00 12:00', 'start 2', '12:00', AFTER_PREVIOUS],
  ['08:00 - 12:00 17:00', 'end 1', '12:00', BEFORE_NEXT],
  ['- - 12:00 17:00', 'end 1', '12:00', BEFORE_NEXT],
  // Until its start is set, an end may lie on either day.
  ['-', 'end 1', '06:00', '- 06:00'],
  ['- 06:00', 'start 1', '22:00', '22:00 06:00+'],
  ['- 06:00 07:00 05:00', 'start 1', '22:00', BEFORE_NEXT],
  // From the bottom up.
  ['- - - 05:30', 'start 2', '23:00', '- - 23:00 05:30+'],
  ['- - 01:00 05:30', 'end 1', '23:00', '- 23:00 01:00+ 05:30+'],
  ['- 12:00 13:00 18:00', 'end 1', '14:00', BEFORE_NEXT],
  ['08:00 10:00 11:00 13:00 14:00 18:00', 'end 3', '07:59', '08:00 10:00 11:00 13:00 14:00 07:59+'],
])('to %s, %s is added at %s: %s', (before, name, picked, expected) => {
  const placed = placeTime(pointsFrom(before), NAMES.indexOf(name), picked)
  expect('refusal' in placed ? placed.refusal : textOf(placed)).toBe(expected)
})

test.each([
  ['09:00 18:00', { start_time: '12:00', end_time: '13:00' }, 480],
  ['09:00 18:00', { start_time: '12:00', end_time: '' }, 540],
  ['09:00 10:00', { start_time: '12:00', end_time: '14:00' }, 0],
  ['22:00 06:00', undefined, 480],
  ['09:00 09:00', undefined, 1440],
  ['09:00 12:00 13:00 18:00', { start_time: '12:00', end_time: '13:00' }, 480],
  ['22:00 02:00 03:00 06:00 07:00', undefined, 420],
])('%s with a rest of %o makes %i minutes', (text, rest, minutes) => {
  const periods = Math.ceil(text.split(' ').length / 2)
  expect(workTime(sectionsOf(pointsFrom(text), periods), rest)).toBe(minutes)
})

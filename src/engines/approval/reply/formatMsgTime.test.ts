import { expect, test } from 'vitest'
import { formatMsgTime } from './formatMsgTime'

const NOW = new Date(2026, 4, 20, 10).getTime() / 1000

test.each([
  [NOW + 500, '刚刚'],
  [NOW - 60, '刚刚'],
  [NOW - 90, '2分钟前'],
  [NOW - 3570, '60分钟前'],
  [NOW - 5400, '2小时前'],
  [NOW - 15 * 86_400, '15天前'],
  [new Date(2026, 2, 5, 9, 7).getTime() / 1000, '3-5 9:7'],
  [String(new Date(2025, 11, 5, 19, 7).getTime() / 1000), '2025-12-5 19:7'],
])('%s reads %s', (seconds, text) => {
  expect(formatMsgTime(seconds, NOW * 1000)).toBe(text)
})

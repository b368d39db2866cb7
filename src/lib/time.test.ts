import { expect, test, vi } from 'vitest'
import { countDownFn, getLocalTime, timeFormatFn, timeShowFn, timestampToText } from './time'

const at = (text: string) => new Date(text).getTime()

test.each([
  // time, now, timeShowFn, timestampToText
  ['2026/05/20 10:00:03', '2026/05/20 10:00:00', '刚刚', '0秒钟前'],
  ['2026/05/20 09:59:01', '2026/05/20 10:00:00', '刚刚', '59秒钟前'],
  ['2026/05/20 09:59:00', '2026/05/20 10:00:00', '1分钟前', '1分钟前'],
  ['2026/05/20 09:00:00', '2026/05/20 10:00:00', '1小时前', '09:00'],
  ['2026/05/19 23:50:00', '2026/05/20 00:30:00', '昨天', '40分钟前'],
  ['2026/05/19 08:05:00', '2026/05/20 10:00:00', '昨天', '昨天 08:05'],
  ['2026/05/31 08:05:00', '2026/06/01 10:00:00', '昨天', '5月31日 08:05'],
  ['2026/05/18 23:59:00', '2026/05/20 00:01:00', '前天', '5月18日 23:59'],
  ['2026/05/17 08:05:00', '2026/05/20 10:00:00', '3天前', '5月17日 08:05'],
  ['2026/05/07 08:05:00', '2026/05/20 10:00:00', '5月7日', '5月7日 08:05'],
  ['2025/05/07 08:05:00', '2026/05/20 10:00:00', '2025-05-07', '2025/5/7 08:05'],
])('%s seen at %s reads %s and %s', (time, now, rough, withClock) => {
  expect(timeShowFn(at(time), at(now))).toBe(rough)
  expect(timestampToText(at(time), at(now))).toBe(withClock)
})

test('a date text is local time', () => {
  const parts = { y: '2026', m: '05', d: '03', h: '09', ms: '04', ss: '07', w: '星期日' }
  expect(timeFormatFn('2026-05-03 09:04:07')).toEqual(parts)
  expect(timeFormatFn('2026-05-03T01:04:07Z')).toEqual(parts)
  expect(timeFormatFn('2026-05-03').h).toBe('00')
  expect(getLocalTime(String(at('2026/05/03 00:30') / 1000))).toBe('2026-05-03')
})

test('a date of the servers is the same on a phone abroad', () => {
  const days = ['1968-03-02', '1988-07-01', '2026-05-20']
  const times = days.map((day) => at(`${day}T00:00`) / 1000)
  vi.stubEnv('TZ', 'Africa/Nairobi')
  const shown = times.map(getLocalTime)
  vi.unstubAllEnvs()
  expect(shown).toEqual(days)
})

test.each([
  [90_061_000, '1天01时01分01秒'],
  [86_400_000, '1天0时0分0秒'],
  [3_600_000, '01时0分0秒'],
  [61_000, '01分01秒'],
  [5_000, '05秒'],
  [-5_000, '0秒'],
])('a count-down of %i ms reads %s', (duration, text) => {
  expect(countDownFn(duration)).toBe(text)
})

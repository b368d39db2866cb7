import { expect, test } from 'vitest'
import { dateColumns, dateTimeText, periodOf } from './dateTime'

test.each([
  ['year', '2024'],
  ['year-month', '2024-02'],
  ['date', '1931-02-28'],
  ['datetime', '2024-02-29 09:07'],
  ['datetime-all', '2099-12-31 23:59:00'],
  ['time', '00:05:09'],
  ['hour-minute', '08:30'],
] as const)('a stored %s comes back unchanged: %s', (type, text) => {
  expect(dateTimeText(type, dateColumns(type, text).values)).toBe(text)
})

test.each([
  [[2024, 2, 31], undefined, '2024-02-29', 29],
  [[2023, 2, 31], undefined, '2023-02-28', 28],
  [[2024, 4, 31], undefined, '2024-04-30', 30],
  [[2024, 2, 29], { end: '2023' }, '2023-02-28', 28],
  [[2024, 1, 5], { start: '2024-03-10', end: '2024-05-20' }, '2024-03-10', 22],
  [[2024, 4, 5], { start: '2024-03-10', end: '2024-05-20' }, '2024-04-05', 30],
  [[2025, 9, 25], { start: '2024-03-10', end: '2024-05-20' }, '2024-05-20', 20],
])('%j within %j becomes %s, in a month of %i days', (choice, bounds, text, days) => {
  const { columns, values } = dateColumns('date', choice, bounds)
  expect([dateTimeText('date', values), columns[2]?.length]).toEqual([text, days])
})

test.each([
  ['year', '2024', '2024/01/01 00:00:00', '2024/12/31 23:59:59'],
  ['year-month', '2024-02', '2024/02/01 00:00:00', '2024/02/29 23:59:59'],
  ['date', '2024-03-05', '2024/03/05 00:00:00', '2024/03/05 23:59:59'],
  ['datetime', '2024-03-05 09:07', '2024/03/05 09:07:00', '2024/03/05 09:07:59'],
  ['datetime-all', '2024-03-05 09:07:08', '2024/03/05 09:07:08', '2024/03/05 09:07:08'],
] as const)('the %s %s lasts from %s to %s', (type, text, start, end) => {
  expect(periodOf(type, text)).toEqual({ start: Date.parse(start), end: Date.parse(end) })
})

import { expect, test } from 'vitest'
import { timeOf } from '@/lib'
import { daysOfMonth } from './days'

test.each([
  ['2026-05', '2026-05-20 09:00', '2026-05-20', '2026-05-20'],
  ['2026-04', '2026-05-20 09:00', '2026-04-30', '2026-04-20'],
  ['2026-02', '2026-05-31 23:59', '2026-02-28', '2026-02-28'],
  ['2025-12', '2026-01-05 00:00', '2025-12-31', '2025-12-05'],
])('the days of %s, on %s, end on %s and begin with %s', (month, now, end, chosen) => {
  expect(daysOfMonth(month, timeOf(now))).toEqual({ start: `${month}-01`, end, chosen })
})

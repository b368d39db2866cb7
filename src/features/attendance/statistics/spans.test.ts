import { expect, test } from 'vitest'
import { spanOf, type SpanKind } from './spans'

test.each<[SpanKind, string, number, string]>([
  ['month', '2024/05/12', 0, '2024.5 2024-05-01 2024-05-31'],
  ['month', '2024/01/31', 1, '2024.2 2024-02-01 2024-02-29'],
  ['month', '2023/03/31', -1, '2023.2 2023-02-01 2023-02-28'],
  ['month', '2024/01/01', -1, '2023.12 2023-12-01 2023-12-31'],
  ['week', '2024/05/12', 0, '5-6至5-12 2024-5-6 2024-5-12'],
  ['week', '2024/01/01', -1, '12-25至12-31 2023-12-25 2023-12-31'],
  ['week', '2024/12/29', 1, '12-30至1-5 2024-12-30 2025-1-5'],
])('the %s of %s, %s steps further', (kind, day, steps, expected) => {
  const { title, start_time, end_time } = spanOf(kind, new Date(day), steps)
  expect([title, start_time, end_time].join(' ')).toBe(expected)
})

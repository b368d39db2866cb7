import { expect, test } from 'vitest'
import { dateHeader } from './dateHeader'

test('a date stands above the first row of each day, with the year unless it is this one', () => {
  const year = new Date().getFullYear()
  const times = [new Date(year, 2, 5, 23), new Date(year, 2, 5, 0), new Date(year - 1, 2, 5)].map(Number)
  expect(times.map((time, index) => dateHeader(time, times[index - 1]))).toEqual([
    '03月05日',
    '',
    `${year - 1}年03月05日`,
  ])
})

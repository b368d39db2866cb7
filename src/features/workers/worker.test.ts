import { expect, test } from 'vitest'
import { SECOND, timeOf } from '@/lib'
import { knownValues } from './worker'

const secondsOf = (day: string) => timeOf(day) / SECOND
const birth = secondsOf('1985-06-12')

test.each([
  [
    'the list',
    { sex: 0, birth, daily_wage: 0, leave_time: '' },
    { sex: '女', birth: '1985-06-12', daily_wage: '0' },
  ],
  [
    'an identity card',
    { sex: '男', birth: '19850612', id_card: '33' },
    { sex: '男', birth: '1985-06-12', idcard: '33' },
  ],
  [
    'the known workers',
    { sex: '2', birth: String(birth), idcard: null },
    { sex: '未知', birth: '1985-06-12' },
  ],
  ['a written date', { birth: '1985-06-12' }, { birth: '1985-06-12' }],
])('a worker from %s fills the same fields', (_, known, expected) => {
  expect(knownValues(known)).toEqual(expected)
})

// In seconds, these have no more digits than a date.
test.each(['1968-03-02', '1970-08-14', '1971-05-06'])('a known worker was born on %s', (day) => {
  expect(knownValues({ birth: String(secondsOf(day)) })).toEqual({ birth: day })
})

import { expect, test } from 'vitest'
import { SECOND, timeOf } from '@/lib'
import { knownValues } from './worker'

const birth = timeOf('1985-06-12') / SECOND

test.each([
  [
    'the list',
    { sex: 0, birth, daily_wage: 0, leave_time: '' },
    { sex: '女', birth: '1985-06-12', daily_wage: '0' },
  ],
  [
    'an identity card',
    { sex: '男', birth: '1985-06-12', id_card: '33' },
    { sex: '男', birth: '1985-06-12', idcard: '33' },
  ],
  [
    'the known workers',
    { sex: '2', birth: String(birth), idcard: null },
    { sex: '未知', birth: '1985-06-12' },
  ],
])('a worker from %s fills the same fields', (_, known, expected) => {
  expect(knownValues(known)).toEqual(expected)
})

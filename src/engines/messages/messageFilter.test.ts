import { expect, test } from 'vitest'
import type { MsgRecord } from '@/server'
import { isInTab, oncePerRecord } from './messageFilter'

test('a record is shown once, whatever its messages, and records of different kinds with one number each', () => {
  const message = (url: string, app_name: string) => ({ url, app_name, skip_id: '57' }) as MsgRecord
  const [bond, repair] = [message('bond', '保证金'), message('repair', '补卡申请')]
  const [purchase, contract] = [message('examine', '采购申请'), message('examine', '合同登记')]
  expect(oncePerRecord([bond, { ...bond }, repair, purchase, contract])).toEqual([
    bond,
    repair,
    purchase,
    contract,
  ])
})

test.each([
  ['1', [true, false]],
  ['-1', [true, true]],
])('the tab whose value the server writes as the text %s holds its to-dos', (tab_value, held) => {
  const question = { method: 'backlog', tab_type: 'status', tab_value } as const
  expect([1, 2].map((status) => isInTab({ status } as MsgRecord, question))).toEqual(held)
})

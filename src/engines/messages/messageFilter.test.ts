import { expect, test } from 'vitest'
import type { MsgRecord } from '@/server'
import { oncePerRecord } from './messageFilter'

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

import { expect, test } from 'vitest'
import type { CostGroup, MonitoredCost } from '@/server'
import { costFields, ratioOf, totalOf, warningOf } from './monitoring'

test.each([
  ['100', '100', 5, 'green'],
  ['100', '101', 5, 'yellow'],
  ['100', '107', '7', 'yellow'],
  ['100', '107.01', '7', 'red'],
  ['100', '900', undefined, 'yellow'],
  ['', '0.01', 50, 'red'],
  [undefined, undefined, undefined, 'green'],
])('%s against %s at %s%%: %s', (base, amount, tolerance, warning) => {
  expect(warningOf(base, amount, tolerance)).toBe(warning)
})

test('a ratio without a base is 0', () => {
  expect([ratioOf('1', '3'), ratioOf(5, 0), ratioOf(undefined, '3')]).toEqual(['33.33', '0.00', '0.00'])
})

const costs: MonitoredCost[] = [
  { kemu: '钢筋', xiaoji: '100.10', zhanhetongbili: '5', contract_money: '105.1', pay_money: 20 },
  { kemu: '木工', xiaoji: '0.20', zhanhetongbili: 0.5, pay_money: '300' },
]

test.each<[CostGroup, string]>([
  ['sub', '合同金额=105.1 占总合同比例=10.51 已付金额=320red 已付款比例=304.47 差额=-214.90red'],
  [
    'labor',
    '预算金额=100.3 占总合同比例=5.50 合同金额=105.1yellow 占预算比例=104.79 已付金额=320red 已付款比例=304.47 差额=-214.90red',
  ],
  ['other', '预算金额=100.3 占总合同比例=5.50 已付金额=320red 已付款比例=319.04 差额=-219.70red'],
])('the whole group "%s"', (group, shown) => {
  const tolerances = { contract_money: 5, pay_money: 5 }
  const fields = costFields(group, totalOf(costs), { contractTotal: 1000, tolerances })
  const texts = fields.map(({ title, value, customClass = '' }) => `${title}=${String(value)}${customClass}`)
  expect(texts.join(' ')).toBe(shown)
})

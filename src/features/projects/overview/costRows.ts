import { decimalMath, type Amount } from '@/lib'
import type { CostDetail } from '@/server'
import { yuan } from './figures'

const sumOf = (amounts: readonly Amount[]) =>
  amounts.reduce<number>((sum, amount) => decimalMath.add(sum, amount), 0)

/** The rows of a cost table, and under them their sums. */
export function costRows({ month: { key = [], value = [], total = [] } = {} }: CostDetail) {
  if (key.length === 0) return []
  const rows = key.map((name, index) => ({
    name,
    month: yuan(value[index]),
    total: yuan(total[index]),
    isSum: false,
  }))
  return [...rows, { name: '合计', month: yuan(sumOf(value)), total: yuan(sumOf(total)), isSum: true }]
}

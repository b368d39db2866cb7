import { decimalMath } from '@/lib'
import type { CostDetail } from '@/server'
import { yuan } from './figures'

/** The rows of a cost table, and under them their sums. */
export function costRows({ month: { key = [], value = [], total = [] } = {} }: CostDetail) {
  if (key.length === 0) return []
  const rows = key.map((name, index) => ({
    name,
    month: yuan(value[index]),
    total: yuan(total[index]),
    isSum: false,
  }))
  return [
    ...rows,
    { name: '合计', month: yuan(decimalMath.sum(value)), total: yuan(decimalMath.sum(total)), isSum: true },
  ]
}

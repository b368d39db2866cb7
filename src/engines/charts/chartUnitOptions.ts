import { addComma } from '@/lib'
import type { ValueFormatterKey } from '@/server'

/** What stands after a value, by the key of its formatter. */
const suffixUnitOption = {
  valueFormatterWan: '万元',
  valueFormatterPercent: '%',
  valueFormatterMoney: '元',
  valueFormatterNum: '个',
  valueFormatterPerson: '人',
  valueFormatterCompanies: '家',
} satisfies Record<ValueFormatterKey, string>

/** These names are only written beside the values. No value is converted. */
export const measureUnitOption = [
  { id: 'self', name: '自身' },
  { id: 'thousand', name: '万' },
  { id: 'million', name: '百万' },
  { id: 'multimillion', name: '千万' },
]

export const isMoneyKey = (key?: string) => key === 'valueFormatterWan' || key === 'valueFormatterMoney'

export const suffixOf = (key = ''): string => (suffixUnitOption as Record<string, string>)[key] ?? ''

type Plain = string | number | null | undefined

export type ChartValue = Plain | { value?: Plain; percent?: Plain }

/** One value with its unit: "1,234.56万元". */
export function formatValue(key: string | undefined, value: ChartValue): string {
  if (typeof value === 'object' && value !== null)
    return `${formatValue(key, value.value)}\n(${value.percent ?? 0}%)`
  return `${isMoneyKey(key) ? addComma(value) : (value ?? '')}${suffixOf(key)}`
}

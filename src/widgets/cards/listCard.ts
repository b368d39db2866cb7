import { timeFormatFn } from '@/lib'
import type { CardLine } from '@/server'

export type CardTimeType = 'YY-MM-DD hh:mm' | 'YY-MM-DD hh:mm:ss'

export function lineValue({ value, valType }: CardLine, timeType?: CardTimeType): string {
  if (valType !== 'time' || !value) return String(value ?? '')
  const { y, m, d, h, ms, ss } = timeFormatFn(value)
  if (y === 'NaN') return String(value)
  return timeType === 'YY-MM-DD hh:mm'
    ? `${y.slice(-2)}-${m}-${d} ${h}:${ms}`
    : `${y}-${m}-${d} ${h}:${ms}:${ss}`
}

import { timeFormatFn, type Time } from '@/lib'
import type { Flag } from '@/server/records'

export interface CardLine {
  key?: string
  value?: string | number | null
  valType?: string
  /** Takes the whole row, not half of it. */
  is_row?: Flag
  is_warn?: Flag
  is_green?: Flag
  /** Is cut to one line. */
  is_hidden?: Flag
}

/** What the card reads of a message or a flow. */
export interface CardRecord {
  title?: string
  is_read?: Flag
  is_urgent?: Flag
  finished?: number
  content?: CardLine[]
  send_time?: Time
  /** 2: handled. */
  status?: number
  /** 2: it was only sent to be read. */
  genre?: number
}

export type CardTimeType = 'YY-MM-DD hh:mm' | 'YY-MM-DD hh:mm:ss'

export function lineValue({ value, valType }: CardLine, timeType?: CardTimeType): string {
  if (valType !== 'time' || !value) return String(value ?? '')
  const { y, m, d, h, ms, ss } = timeFormatFn(value)
  if (y === 'NaN') return String(value)
  return timeType === 'YY-MM-DD hh:mm'
    ? `${y.slice(-2)}-${m}-${d} ${h}:${ms}`
    : `${y}-${m}-${d} ${h}:${ms}:${ss}`
}

// Which of the held messages a list shows. A filter compares values strictly: 1 is not "1".
import { timestampToText } from '@/lib'
import type { MsgLine, MsgMethod, MsgRecord } from '@/server'
import type { Filter } from '@/widgets'

export const EVERY_MESSAGE = -1

export interface MessageQuestion {
  method: MsgMethod
  /** The field that the tabs split on, and its value in this tab. The server may write 1 as "1". */
  tab_type: string | null
  tab_value: string | number
  filter?: Filter
  /** The filter holds typed text. Only the server knows how to match it, so it is asked for all rows, from the newest on. */
  hasTypedText?: boolean
  /** A text that the app looks for in all that a card shows. The server does not get it. */
  term?: string
}

const fieldOf = (record: MsgRecord, key: string): unknown => record[key as keyof MsgRecord]

/** The `content` of a material message is a record, and has no lines. */
export const linesOf = ({ content }: MsgRecord): MsgLine[] =>
  Array.isArray(content) ? content.filter(Boolean) : []

export const isEveryMessage = ({ tab_value }: MessageQuestion) => Number(tab_value) === EVERY_MESSAGE

export function isInTab(record: MsgRecord, question: MessageQuestion): boolean {
  const { tab_type, tab_value } = question
  if (tab_type === null || isEveryMessage(question)) return true
  return String(fieldOf(record, tab_type)) === String(tab_value)
}

export function passesFilter(record: MsgRecord, filter: Filter = {}): boolean {
  return Object.entries(filter).every(([key, wanted]) => {
    const value = fieldOf(record, key)
    if (Array.isArray(wanted)) return wanted.some((option) => option === value)
    if (typeof wanted !== 'object') return value === wanted
    // A named period, such as "今天", has no end here: new messages also come after midnight.
    const end = wanted.showText ? Infinity : wanted.end_date || Infinity
    return Number(value) >= (wanted.start_date || -Infinity) && Number(value) <= end
  })
}

export function hasTerm(record: MsgRecord, term = ''): boolean {
  if (!term) return true
  const lines = linesOf(record).flatMap(({ key, value }) => [key, value])
  const text = [record.app_name, record.title, timestampToText(record.send_time), ...lines].join('')
  return text.toLowerCase().includes(term.toLowerCase())
}

/** The tab of read messages shows what was read last at its top. */
export function isReadTab({ tab_type, tab_value }: MessageQuestion): boolean {
  return tab_type === 'is_read' && Number(tab_value) === 1
}

/** Of several messages about one business record, only the first is shown. Records of two kinds may have the same id. */
export function oncePerRecord(records: readonly MsgRecord[]): MsgRecord[] {
  const seen = new Set<string>()
  return records.filter(({ url, type, ca_id, app_name, skip_id }) => {
    // All forms that the server defines share one page, so only the name tells their messages apart.
    const record = [url, type, ca_id, app_name, skip_id].join(' ')
    return !skip_id || (!seen.has(record) && seen.add(record))
  })
}

/** The filter as the server takes it. */
export function paramOf({ tab_type, tab_value, filter }: MessageQuestion): string {
  return JSON.stringify({ tab_type, tab_value, ...filter })
}

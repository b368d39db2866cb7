// Answers as a less tidy server writes them. What the app makes of the tidy ones, it has to make of these as well.
import { isObject } from '../src/lib/checks.ts'
import { ID_NAME } from './call.ts'
import { UNTOLD } from './untold.ts'

/** Null for an empty list or text, ids as numbers, amounts and counts as texts, and no more fields than are sure to come. */
export const LOOSENESSES = ['nulls', 'ids', 'numbers', 'untold'] as const
export type Looseness = (typeof LOOSENESSES)[number]

/** Longer ones are no ids of ours, but a tax number, for example. */
const SHORT_NUMBER = /^[1-9]\d{0,8}$/
/** How many messages are unread always comes as a number. */
const AMOUNT = /((?<!unread_?)num|money|price|jine|hours?|days|times|rate|acreage|workload|expires)$|^total_/i

/** The answer to a request, or what the socket sends, in a form of its own. */
export function loosen(data: unknown, path: string, style: readonly Looseness[]): unknown {
  const is = (looseness: Looseness) => style.includes(looseness)

  function write(value: unknown, name = ''): unknown {
    if (is('nulls') && (value === '' || (Array.isArray(value) && !value.length))) return null
    if (Array.isArray(value)) return value.map((item) => write(item, name))
    if (isObject(value)) return writeFields(value)
    if (is('ids') && ID_NAME.test(name) && SHORT_NUMBER.test(String(value))) return Number(value)
    if (is('numbers') && AMOUNT.test(name) && typeof value === 'number') return String(value)
    return value
  }

  /** What people have entered comes back as it was: a field's value, a record, and the cells of its tables. */
  function writeFields(fields: Record<string, unknown>): Record<string, unknown> {
    const writeField = (name: string, value: unknown) => {
      if (name === 'main' || name === 'value') return writeFiles(value)
      const isTable = name === 'rowData' || 'main' in fields
      return isTable && Array.isArray(value) && value.length ? value.map(writeRow) : write(value, name)
    }
    return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, writeField(name, value)]))
  }

  /** Of a file, people have entered the id alone. */
  function writeFiles(value: unknown): unknown {
    if (Array.isArray(value)) return value.map(writeFiles)
    if (!isObject(value)) return value
    if ('url' in value) return { ...value, id: write(value.id, 'id') }
    return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, writeFiles(item)]))
  }

  const writeRow = (row: unknown) =>
    isObject(row) && 'id' in row ? { ...row, id: write(row.id, 'id') } : row

  return write(is('untold') ? (UNTOLD[path]?.split(' ') ?? []).reduce(without, data) : data)
}

/** A copy without the field that the dots lead to, through records and lists alike. */
function without(data: unknown, way: string): unknown {
  if (Array.isArray(data)) return data.map((item) => without(item, way))
  if (!isObject(data)) return data
  const [name = '', ...rest] = way.split('.')
  const fields = Object.entries(data).flatMap(([key, value]) => {
    if (name !== '*' && name !== key) return [[key, value]]
    return rest.length > 0 ? [[key, without(value, rest.join('.'))]] : []
  })
  return Object.fromEntries(fields)
}

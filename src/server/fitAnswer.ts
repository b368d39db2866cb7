// Makes an answer what its type says, whichever way a server writes it: one may write an id as a number and another the same
// id as a text, and null stands for whatever is empty or missing.
import { isNumeric, isObject } from '@/lib'

/**
 * The type of a value: a record by its place in `records`, a list by the type of its entries, and of the record that may come
 * in its place. 'any' stands for all others, such as flags, and what may be a text or a number.
 */
export type ValueType = 'id' | 'text' | 'number' | 'any' | number | [entry: ValueType, record?: number]

type Fields = Partial<Record<string, ValueType>>

/** The fields that always come, and those that may be missing. Among the latter, "*" stands for all without a name here. */
export type RecordType = [always: Fields, maybe: Fields]

/** The build reads them from the rows and the types of this room, see `tooling/answerTypes.ts`. */
export interface AnswerTypes {
  /** By the path of the request. */
  answers: Record<string, ValueType>
  records: RecordType[]
}

declare const ANSWER_TYPES: AnswerTypes
const { answers, records } = ANSWER_TYPES

function fitRecord(record: Record<string, unknown>, [always, maybe]: RecordType): Record<string, unknown> {
  const fitted: Record<string, unknown> = {}
  for (const name of Object.keys(record)) {
    const type = always[name] ?? maybe[name] ?? maybe['*']
    const value = record[name]
    // What has no type is left as it is: it may be something that people have entered.
    if (value !== null || type === undefined) fitted[name] = fit(value, type)
    else if (always[name] === 'text' || always[name] === 'id') fitted[name] = ''
  }
  // An empty list may also be left out.
  for (const name of Object.keys(always)) if (Array.isArray(always[name])) fitted[name] ??= []
  return fitted
}

/** A list with a gap, where the server has filtered out an entry, may come as a record. */
const listIn = (value: unknown) =>
  isObject(value) && Object.keys(value).every(isNumeric) ? Object.values(value) : value

function fit(value: unknown, type: ValueType = 'any'): unknown {
  // An id of 0 stands for none.
  if (type === 'id' && value === 0) return ''
  if (type === 'id' || type === 'text') return typeof value === 'number' ? String(value) : value
  if (type === 'number') return typeof value === 'string' && isNumeric(value) ? Number(value) : value
  if (type === 'any') return value
  const [entry, record] = Array.isArray(type) ? type : [undefined, type]
  const list = record === undefined ? listIn(value) : value
  if (Array.isArray(list)) return list.map((one) => fit(one, entry))
  const fields = record === undefined ? undefined : records[record]
  return isObject(value) && fields ? fitRecord(value, fields) : value
}

/** `path` is that of the request, without the server's address. */
export function fitAnswer(path: string, data: unknown): unknown {
  const type = answers[path]
  if (data === null && Array.isArray(type)) return []
  // A record without fields may come as an empty list.
  const isBare = typeof type === 'number' && Array.isArray(data) && data.length === 0
  return fit(isBare ? {} : data, type)
}

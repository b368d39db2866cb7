// Makes the fields that the user starts with, from a copy of the application's definition.
import { clockText, dateText, deepCloneByJSON, isObject, isOn, textOf, withoutNulls } from '@/lib'
import type { Field, FormField, ListRow, RecordView } from '@/server'
import { showRelated } from './fillRules'
import { FIELD_SIGN } from './knownFields'
import { blankRow, layoutOf, computeSums } from './tables'
import { heldValue, isSet } from './values'

function timeAt(now: number, { dataType = 'time' }: Field<'Data'>): string {
  return { time: clockText(now), date: dateText(now), dateTime: '', dateMonth: '' }[dataType]
}

function startValue(field: FormField, isStart: boolean): unknown {
  if (textOf(field.value) === '') {
    if (field.element === 'Num' && field.field_sign !== FIELD_SIGN.bankAccount) return 0
    if (field.element === 'Data' && isStart && isSet(field.defaultTime)) return timeAt(Date.now(), field)
  }
  return heldValue(field, field.value)
}

/** Most applications know a value by its field's `field_sign`, some by the `id`. */
export type ValueKey = 'field_sign' | 'id'

const VALUELESS = ['Caption', 'Description', 'List']

/**
 * What waits for an option holds up no save. Gives the hidden fields that do. In a saved record, others may wait, too: those
 * that a new form shows for its preset option.
 */
function freeWaiting(fields: readonly FormField[], isSaved = false): FormField[] {
  const choices = fields.filter((field) => field.element === 'Choice')
  const ids = choices.flatMap(({ relationShow }) => Object.values(relationShow ?? {}).flat())
  const related = fields.filter(({ id }) => ids.includes(id))
  const waiting = related.filter(({ isHidden }) => isOn(isHidden))
  for (const field of isSaved ? related : waiting) field.isRequired = '0'
  return waiting
}

/**
 * A stored value stands, also 0 and the empty text. An absent value becomes the field's default. So does null in a new form.
 * In a saved record, null says that nobody has entered a value. Only an Img then keeps the picture of its definition.
 */
function fill(fields: FormField[], stored: ListRow, key: ValueKey, isStart: boolean): FormField[] {
  const waiting = freeWaiting(fields, !isStart)
  for (const field of fields) {
    const value = stored[field[key]]
    if (value === null && !isStart && field.element !== 'Img') Object.assign(field, { value })
    if (field.element === 'List') {
      freeWaiting(field.listData.header)
      field.listData.summation = computeSums(field.listData)
    }
    if (VALUELESS.includes(field.element)) continue
    Object.assign(field, { value: value == null ? startValue(field, isStart) : heldValue(field, value) })
  }
  for (const field of fields) {
    const isChosen = field.element === 'Choice' && stored[field[key]] != null
    if (isChosen && !waiting.includes(field)) showRelated(field, fields)
    // Only in a new record do these fill themselves. One that the office has added since could never be filled in.
    const fillsItself = field.fromId || (field.element === 'Data' && isSet(field.defaultTime))
    const isOpen = isOn(field.status) && !isOn(field.isHidden)
    if (fillsItself && !isStart && !isOpen && textOf(field.value) === '') field.isRequired = '0'
  }
  return fields
}

/** A table's rows stand under its `field_sign`. Tells whether there were any. */
function takeRows(field: Field<'List'>, stored: Record<string, unknown>): boolean {
  const rows = stored[field.field_sign]
  if (Array.isArray(rows)) field.listData.rowData = rows.filter(isObject)
  return Array.isArray(rows)
}

/** The server writes null for a setting that a field does not have. */
const copyOf = (definition: readonly FormField[]) => withoutNulls([...definition])

/** The fields of a new record or a card, with the values that are `given` for it. */
export function newFields(
  definition: readonly FormField[],
  given: ListRow = {},
  key: ValueKey = 'field_sign',
): FormField[] {
  const [fields, stored] = [copyOf(definition), deepCloneByJSON(given)]
  for (const field of fields) {
    if (field.element === 'List' && !takeRows(field, stored) && layoutOf(field) === 'inline')
      field.listData.rowData.push(blankRow(field.listData))
  }
  return fill(fields, stored, key, true)
}

/** Moves the default times of a form that was begun at `start` to the present. */
export function renewTimes(fields: readonly FormField[], start: number): void {
  for (const field of fields) {
    const isTime = field.element === 'Data' && isSet(field.defaultTime)
    if (isTime && field.value === timeAt(start, field)) field.value = timeAt(Date.now(), field)
  }
}

export function savedFields(
  definition: readonly FormField[],
  record: RecordView['data'],
  key: ValueKey = 'field_sign',
): FormField[] {
  const [fields, data] = [copyOf(definition), deepCloneByJSON(record)]
  for (const field of fields) if (field.element === 'List') takeRows(field, data)
  return fill(fields, data.main, key, false)
}

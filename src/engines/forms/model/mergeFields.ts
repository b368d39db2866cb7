// Merges what the user and others have changed in the same record since it was loaded.
import { isOn, isSameData, takeFirst, textOf } from '@/lib'
import { mergeData, mergeEntries, partOf, saysSame, type Versions } from '@/saving'
import type { Field, FormField, ListData, ListRow } from '@/server'
import { changeOf, enteredRows, fieldInRow } from './comparisonFields'
import { computeSums } from './tables'
import { holdsAmount } from './values'

const isTable = (field: FormField): field is Field<'List'> => field.element === 'List'

/** The same field in another version. Its place may be another one if somebody has changed the form's definition since. */
const fieldIn = (version: readonly FormField[], { id }: FormField, index: number) =>
  version[index]?.id === id ? version[index] : version.find((field) => field.id === id)

const areAlike =
  ({ header }: ListData) =>
  (one: ListRow, other: ListRow): boolean =>
    header.every((column) => !changeOf(fieldInRow(column, one), fieldInRow(column, other)))

/** A saved row has a `pk_id`, but not always an `id`. */
const idOfRow = ({ id, pk_id }: ListRow) => id || pk_id

/** `changeOf` is made for the edit log: it ignores most fields that a page draws itself, and the new columns of a table. */
export const isSameField = (one: FormField, other: FormField) =>
  one.element === 'slot'
    ? isSameData(enteredRows(one.value), enteredRows(other.value))
    : !changeOf(one, other) && !changeOf(other, one)

/** Whether the user has entered anything that `known` lacks. What they have taken back is no entry. */
export const hasEntries = (own: readonly FormField[], known: readonly FormField[]): boolean =>
  own.some((field, index) => {
    const before = fieldIn(known, field, index)
    return field.isTouched && !(before && isSameField(before, field))
  })

function mergeRows(tables: Versions<ListData>): ListData {
  const isSame = areAlike(tables.present)
  const loadedIds = tables.loaded.rowData.map(idOfRow)
  const isNew = (id?: string) => !id || !loadedIds.includes(id)
  /** A new row has no id here, but has one on the server if an earlier save has arrived without an answer. */
  function isOne(one: ListRow, other: ListRow): boolean {
    const [id, otherId] = [idOfRow(one), idOfRow(other)]
    return id && otherId ? id === otherId : isNew(id) && isNew(otherId) && isSame(one, other)
  }
  /** The user's row stands as a whole, so that its amounts fit together. If others have deleted it, it becomes a new row. */
  const decide = ({ own, present }: Versions<ListRow | undefined>) =>
    own && !present ? { ...own, id: undefined, pk_id: '' } : own
  const rows = partOf(tables, ({ rowData }) => rowData)
  const merged = { ...tables.present, rowData: mergeEntries(rows, { isOne, isSame, decide }) }
  return { ...merged, summation: computeSums(merged) }
}

/**
 * For a field that both have changed: the rows and files of both stay, and of other values the user's own stands. It is a new
 * field in any case, by which the form knows that others have changed the record.
 */
function mergeField(versions: Versions<FormField>): FormField {
  const { loaded, own, present } = versions
  if (isTable(loaded) && isTable(own) && isTable(present)) {
    const tables = { loaded: loaded.listData, own: own.listData, present: present.listData }
    return { ...own, listData: mergeRows(tables) }
  }
  if (own.element !== 'File') return { ...own }
  return { ...own, value: mergeData(partOf(versions, ({ value }) => value)) } as FormField
}

/** Merges the three versions of a form's fields. What the form itself has computed gives way to what others have saved. */
export const mergeFields = ({ loaded, own, present }: Versions<readonly FormField[]>): FormField[] =>
  present.map((now, index) => {
    const [before, mine] = [loaded, own].map((version) => fieldIn(version, now, index))
    if (!before || !mine) return now
    if (isSameField(before, now)) return mine
    if (isSameField(before, mine) || !mine.isTouched) return now
    return mergeField({ loaded: before, own: mine, present: now })
  })

/**
 * Whether a save without an answer has arrived. Here `own` is what was sent. The server takes a save whole or not at all, so
 * one of its changes must be there, and none may be missing.
 */
export function areStored({ loaded, own, present }: Versions<readonly FormField[]>): boolean {
  const changes = present.flatMap((now, index) => {
    const [before, sent] = [loaded, own].map((version) => fieldIn(version, now, index))
    // What the form has computed proves nothing. Others may have come to the same total, for example.
    if (!before || !sent?.isTouched || isSameField(before, sent)) return []
    const merged = mergeField({ loaded: before, own: sent, present: now })
    return { isThere: isSameField(merged, now), isMissing: isSameField(before, now) }
  })
  return changes.some(({ isThere }) => isThere) && !changes.some(({ isMissing }) => isMissing)
}

/** "2027-1-5" for "2027-01-05". */
const withoutZeros = (value: unknown) => textOf(value).trim().replaceAll('-0', '-')

/** The server may fill in what was left empty, trim a text, or write a time in its own way, such as with its seconds. */
const holdsText = (now: FormField, sent: FormField) =>
  !holdsAmount(sent) &&
  typeof sent.value === 'string' &&
  withoutZeros(now.value).includes(withoutZeros(sent.value))

/** Whether `saved`, a record of the server, has all that the user has `sent` as a new one. It may have more. */
export const holdsAll = (saved: readonly FormField[], sent: readonly FormField[]): boolean =>
  sent.every((field) => {
    if (!isOn(field.status) || isOn(field.isHidden)) return true
    const now = saved.find(({ id }) => id === field.id)
    if (!now) return false
    if (field.element === 'slot' && Array.isArray(field.value))
      return saysSame(enteredRows(field.value), enteredRows(now.value))
    if (!isTable(field) || !isTable(now)) return holdsText(now, field) || isSameField(field, now)
    const [isSame, left] = [areAlike(now.listData), [...now.listData.rowData]]
    return field.listData.rowData.every((row) => takeFirst(left, (held) => isSame(row, held)))
  })

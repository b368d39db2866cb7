// Merges what the user and others have changed in the same record since it was loaded.
import { isOn, isSameData, takeFirst, textOf } from '@/lib'
import { mergeData, mergeEntries, partOf, saysSame, type Versions } from '@/saving'
import type { Field, FormField, ListData, ListRow } from '@/server'
import { previewOf } from '@/widgets'
import { Cell, touch } from './cell'
import { changeOf, enteredRows, planText } from './comparisonFields'
import { computeSums } from './tables'
import { holdsAmount, lineOf } from './values'

/** A value that the user and somebody else have changed in different ways, as texts to show. */
export interface Clash {
  title: string
  own: string
  present: string
}

const isTable = (field: FormField): field is Field<'List'> => field.element === 'List'

/** The same field in another version. Its place may be another one if somebody has changed the form's definition since. */
const fieldIn = (version: readonly FormField[], { id }: FormField, index: number) =>
  version[index]?.id === id ? version[index] : version.find((field) => field.id === id)

const areAlike =
  ({ header }: ListData) =>
  (one: ListRow, other: ListRow): boolean => {
    // The server may write null for an empty cell.
    const inRow = (column: FormField, row: ListRow) =>
      ({ ...column, value: row[column.field_sign] ?? '' }) as FormField
    return header.every((column) => !changeOf(inRow(column, one), inRow(column, other)))
  }

/** A saved row has a `pk_id`, but not always an `id`. */
const idOfRow = ({ id, pk_id }: ListRow) => id || pk_id

function lineOfRow({ header }: ListData, row?: ListRow): string {
  if (!row) return '已删除'
  return header.flatMap((column) => lineOf(column, row[column.field_sign]) || []).join('，')
}

/** `changeOf` is made for the edit log: it ignores most fields that a page draws itself, and the new columns of a table. */
const isSameField = (one: FormField, other: FormField) =>
  one.element === 'slot'
    ? isSameData(enteredRows(one.value), enteredRows(other.value))
    : !changeOf(one, other) && !changeOf(other, one)

/** A field's value as a text. A field that the page draws itself holds rows, as of a payment plan, or a text in HTML. */
const shownIn = (field: FormField) =>
  field.element === 'slot'
    ? planText(field.value) || previewOf(textOf(field.value)).text
    : lineOf(field, field.value)

type Choose = <Version>(versions: Versions<Version>, textOf: (version: Version) => string) => Version

function mergeRows(tables: Versions<ListData>, choose: Choose): ListData {
  const isSame = areAlike(tables.present)
  const loadedIds = tables.loaded.rowData.map(idOfRow)
  const isNew = (id?: string) => !id || !loadedIds.includes(id)
  /** A new row has no id here, but has one on the server if an earlier save has arrived without an answer. */
  function isOne(one: ListRow, other: ListRow): boolean {
    const [id, otherId] = [idOfRow(one), idOfRow(other)]
    return id && otherId ? id === otherId : isNew(id) && isNew(otherId) && isSame(one, other)
  }
  function decide(rows: Versions<ListRow | undefined>) {
    const row = choose(rows, (held) => lineOfRow(tables.present, held))
    // A row that others have deleted can only come back as a new row.
    return row && !rows.present ? { ...row, id: undefined, pk_id: '' } : row
  }
  const rows = partOf(tables, ({ rowData }) => rowData)
  const merged = { ...tables.present, rowData: mergeEntries(rows, { isOne, isSame, decide }) }
  return { ...merged, summation: computeSums(merged) }
}

/**
 * Merges the three versions of a form's fields. A clash is a value that the user and others have changed differently:
 * the `own` value stands if `keepsOwn`, otherwise the `present` one. The form has to compute the `toCompute` fields anew: they
 * were computed here from the user's changes, and elsewhere from those of others, and neither value is right for both.
 */
export function mergeFields({ loaded, own, present }: Versions<readonly FormField[]>, keepsOwn: boolean) {
  const clashes: Clash[] = []
  const toCompute: FormField[] = []

  /** Both have changed the field in different ways. */
  function settle(versions: Versions<FormField>): FormField {
    const { loaded: before, own: mine, present: now } = versions
    const choose: Choose = (parts, textOf) => {
      clashes.push({ title: now.title, own: textOf(parts.own), present: textOf(parts.present) })
      return keepsOwn ? parts.own : parts.present
    }
    // The user is not asked about a hidden field, such as the id that belongs to a name. The answer for the name counts.
    if (isOn(mine.isHidden)) return keepsOwn ? mine : now

    const merged = { ...now }
    if (isTable(before) && isTable(mine) && isTable(now)) {
      const tables = { loaded: before.listData, own: mine.listData, present: now.listData }
      Object.assign(merged, { listData: mergeRows(tables, choose) })
    } else if (now.element === 'File') {
      Object.assign(merged, { value: mergeData(partOf(versions, ({ value }) => value)) })
    } else {
      return choose(versions, shownIn)
    }
    touch(merged)
    return merged
  }

  const fields = present.map((now, index) => {
    const [before, mine] = [loaded, own].map((version) => fieldIn(version, now, index))
    if (!before || !mine) return now
    if (isSameField(before, now)) return mine
    if (isSameField(before, mine)) return now
    if (new Cell(mine).isTouched)
      return isSameField(mine, now) ? now : settle({ loaded: before, own: mine, present: now })
    toCompute.push(now)
    return now
  })
  return { fields, clashes, toCompute }
}

/**
 * Whether a save without an answer has arrived. Here `own` is what was sent. The server takes a save whole or not at all, so
 * one of its changes must be there, and none may be missing. Gives undefined if the save has changed no field.
 */
export function areStored(versions: Versions<readonly FormField[]>): boolean | undefined {
  const { loaded, own, present } = versions
  own.forEach(touch)
  const merged = mergeFields(versions, true).fields
  const changes = present.flatMap((now, index) => {
    const [before, sent] = [loaded, own].map((version) => fieldIn(version, now, index))
    // A read-only field proves nothing. A total, for example, also changes if a colleague deletes a row.
    if (!before || !sent || !isOn(sent.status) || isSameField(before, sent)) return []
    const isThere = isSameField(merged[index] ?? sent, now)
    return { isThere, isMissing: isSameField(before, now) }
  })
  if (changes.length === 0) return undefined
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

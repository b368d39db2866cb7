// Merges what the user and others have changed in the same record since it was loaded.
import { toRaw } from 'vue'
import { isObject, isOn, isSameData, takeFirst, textOf } from '@/lib'
import {
  isThere,
  mergeData,
  mergeEntries,
  mergeMembers,
  mergeVersions,
  partOf,
  type Versions,
} from '@/saving'
import type { Field, FormField, ListData, ListRow } from '@/server'
import { previewOf } from '@/widgets'
import { Cell, touch } from './cell'
import { changeOf, enteredRows, planText } from './comparisonFields'
import { isSteeredBy } from './fillRules'
import { sumsOf } from './tables'
import { holdsAmount, lineOf, peopleIn } from './values'

/** A value that the user and somebody else have changed in different ways, as texts to show. */
export interface Clash {
  title: string
  own: string
  present: string
}

type Entry = Record<string, unknown>

/** For the kinds of fields that hold several files or people: what tells one file or person from another. */
const ENTRY_IDS: Partial<Record<FormField['element'], (entry: Entry) => unknown>> = {
  File: ({ id }) => id,
  Jieshouren: (person) => peopleIn(person)[0]?.id,
}

const entriesIn = ({ value }: FormField) => [value].flat().filter(isObject)

/** The versions of the field at `index`. Nothing if the field is new, or if another field stands there by now. */
function fieldAt(versions: Versions<readonly FormField[]>, index: number): Versions<FormField> | undefined {
  const { loaded, own, present } = partOf(versions, (fields) => fields[index])
  return loaded && own && present && own.id === present.id ? { loaded, own, present } : undefined
}

const isTable = (field: FormField): field is Field<'List'> => field.element === 'List'

function tablesIn({ loaded, own, present }: Versions<FormField>): Versions<ListData> | undefined {
  if (!isTable(loaded) || !isTable(own) || !isTable(present)) return undefined
  return partOf({ loaded, own, present }, ({ listData }) => listData)
}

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

/** A new row has no id here, but may have one on the server if a save got no answer. So its cells tell which row it is. */
function rowRules({ loaded, present }: Versions<ListData>, wasSent: boolean) {
  const isSame = areAlike(present)
  const loadedIds = loaded.rowData.map(idOfRow)
  const isNew = (id?: string) => !id || (wasSent && !loadedIds.includes(id))
  function isOne(one: ListRow, other: ListRow): boolean {
    const [id, otherId] = [idOfRow(one), idOfRow(other)]
    return id && otherId ? id === otherId : isNew(id) && isNew(otherId) && isSame(one, other)
  }
  return { isOne, isSame }
}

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

/** What can change without the value: a choice shows or hides other fields, and a photo is taken anew. */
const looksOf = (field: FormField) => {
  const { isHidden, isRequired } = field
  return { isHidden, isRequired, ...(field.element === 'Photograph' && { url: field.url }) }
}

function withLooks(field: FormField, looks: object): FormField {
  if (isSameData(looksOf(field), looks)) return field
  const changed = { ...toRaw(field), ...looks }
  if (new Cell(field).isTouched) touch(changed)
  return changed
}

/**
 * Merges the three versions of a form's fields. A clash is a value that the user and others have changed differently:
 * the `own` value stands if `keepsOwn`, otherwise the `present` one. `wasSent` tells that an earlier save got no answer, so
 * the user's new rows may be on the server already. Without it, an equal row there is somebody else's, and both rows stay.
 */
export function mergeFields(
  versions: Versions<readonly FormField[]>,
  keepsOwn: boolean,
  wasSent = false,
): { fields: FormField[]; clashes: Clash[] } {
  const { own, present } = versions
  const clashes: Clash[] = []

  function choose<Version>(title: string, versions: Versions<Version>, textOf: (version: Version) => string) {
    clashes.push({ title, own: textOf(versions.own), present: textOf(versions.present) })
    return keepsOwn ? versions.own : versions.present
  }

  function chooseRow(title: string, table: ListData, rows: Versions<ListRow | undefined>) {
    const row = choose(title, rows, (held) => lineOfRow(table, held))
    // A row that others have deleted can only come back as a new row.
    return row && !rows.present ? { ...row, id: undefined, pk_id: '' } : row
  }

  function decide(versions: Versions<FormField>): FormField {
    const { loaded: before, own: mine, present: now } = versions
    // Only the script has changed this field, and it will compute the value anew.
    if (!new Cell(mine).isTouched) return now
    const merged = { ...now }
    const tables = tablesIn(versions)
    const idOf = ENTRY_IDS[now.element]
    if (tables) {
      const rowData = mergeEntries<ListRow>(
        partOf(tables, (table) => table.rowData),
        { ...rowRules(tables, wasSent), decide: (row) => chooseRow(now.title, tables.present, row) },
      )
      const listData = { ...tables.present, rowData }
      Object.assign(merged, { listData: { ...listData, summation: sumsOf(listData) } })
    } else if (idOf) {
      Object.assign(merged, { value: mergeMembers(partOf(versions, entriesIn), idOf) })
    } else if (isOn(before.isHidden) && isOn(mine.isHidden)) {
      // The user is not asked about a hidden field, such as the id that belongs to a name. The answer for the name counts.
      return keepsOwn ? mine : now
    } else {
      return choose(now.title, versions, shownIn)
    }
    touch(merged)
    return merged
  }

  const merged = present.map((now, index) => {
    const field = fieldAt(versions, index)
    if (!field) return now
    return withLooks(mergeVersions(field, isSameField, decide), mergeData(partOf(field, looksOf)))
  })

  // A choice shows and hides other fields, such as a bank account for a transfer only. If the user has chosen cash and a
  // colleague a transfer, the merge may have left cash with an account. So all of them are taken from one version.
  const fields = [...merged]
  merged.forEach((choice, at) => {
    const [mine = '', now = ''] = [own[at], present[at]].map((held) => textOf(held?.value))
    if (choice.element !== 'Choice' || mine === now) return
    const goesAlong = (field: FormField, index: number) =>
      index === at ||
      (isSteeredBy(field, choice) && [own, present].some((held) => isOn(held[index]?.isHidden)))
    const isMixed = areMixed(merged, { own, present }, goesAlong)
    if (isMixed && !clashes.some(({ title }) => title === choice.title))
      clashes.push({ title: choice.title, own: mine, present: now })
    const standing = (isMixed ? keepsOwn : textOf(choice.value) === mine) ? own : present
    for (const [index, field] of merged.entries())
      if (goesAlong(field, index)) fields[index] = standing[index] ?? field
  })
  return { fields, clashes }
}

/**
 * Whether a save without an answer has arrived. Here `own` is what was sent. The server takes a save whole or not at all, so
 * one of its changes must be there, and none may be missing. Gives undefined if the save has changed no field.
 */
export function areStored(versions: Versions<readonly FormField[]>): boolean | undefined {
  versions.own.forEach(touch)
  const fates = mergeFields(versions, true, true).fields.map((merged, index) => {
    const field = fieldAt(versions, index)
    // A read-only field proves nothing. A total, for example, also changes if a colleague deletes a row.
    if (!field || !isOn(field.own.status) || isSameField(field.loaded, field.own)) return 'unsent'
    if (isSameField(field.loaded, field.present)) return 'missing'
    return isSameField(merged, field.present) ? 'there' : 'changed since'
  })
  if (fates.every((fate) => fate === 'unsent')) return undefined
  return fates.includes('there') && !fates.includes('missing')
}

/** The server may fill in what was left empty, trim a text, or write a time with its seconds. */
const holdsText = (now: FormField, sent: FormField) =>
  !holdsAmount(sent) && typeof sent.value === 'string' && textOf(now.value).includes(sent.value.trim())

/** Whether `saved`, a record of the server, has all that the user has `sent` as a new one. It may have more. */
export const holdsAll = (saved: readonly FormField[], sent: readonly FormField[]): boolean =>
  sent.every((field) => {
    if (!isOn(field.status) || isOn(field.isHidden)) return true
    const now = saved.find(({ id }) => id === field.id)
    if (!now) return false
    if (field.element === 'slot' && Array.isArray(field.value))
      return isThere(enteredRows(field.value), enteredRows(now.value))
    if (!isTable(field) || !isTable(now)) return holdsText(now, field) || isSameField(field, now)
    const [isSame, left] = [areAlike(now.listData), [...now.listData.rowData]]
    return field.listData.rowData.every((row) => takeFirst(left, (held) => isSame(row, held)))
  })

/** Whether the `merged` fields mix the `own` with the `present` ones. Only fields for which `isMeant` is true count. */
export function areMixed(
  merged: readonly FormField[],
  { own, present }: Omit<Versions<readonly FormField[]>, 'loaded'>,
  isMeant: (field: FormField, index: number) => boolean,
): boolean {
  const isAsIn = (version: readonly FormField[]) =>
    merged.every((field, index) => {
      const other = version[index]
      return !isMeant(field, index) || (other !== undefined && isSameField(field, other))
    })
  return !isAsIn(own) && !isAsIn(present)
}

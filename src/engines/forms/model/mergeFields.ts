// Brings together what this user and others have made of one record since it was loaded.
import { toRaw } from 'vue'
import {
  isObject,
  isOn,
  isSameData,
  baseEntries,
  baseVersion,
  mergeData,
  mergeEntries,
  mergeMembers,
  mergeVersions,
  partOf,
  textOf,
  type Versions,
} from '@/lib'
import type { Field, FormField, ListData, ListRow } from '@/server'
import { previewOf } from '@/widgets'
import { Cell, touch } from './cell'
import { changeOf, enteredRows, planText } from './comparisonFields'
import { isSteeredBy } from './fillRules'
import { sumsOf } from './tables'
import { lineOf, peopleIn } from './values'

type Decide<Version> = (versions: Versions<Version>) => Version

/** What the user has changed, and somebody else to something else. */
export interface Clash {
  title: string
  own: string
  present: string
}

type Entry = Record<string, unknown>

/** For the kinds that hold several files or people: what tells these apart. */
const ENTRY_IDS: Partial<Record<FormField['element'], (entry: Entry) => unknown>> = {
  File: ({ id }) => id,
  Jieshouren: (person) => peopleIn(person)[0]?.id,
}

const entriesIn = ({ value }: FormField) => [value].flat().filter(isObject)

const isTable = (field: FormField): field is Field<'List'> => field.element === 'List'

function tablesIn({ loaded, own, present }: Versions<FormField>): Versions<ListData> | undefined {
  if (!isTable(loaded) || !isTable(own) || !isTable(present)) return undefined
  return partOf({ loaded, own, present }, ({ listData }) => listData)
}

const areAlike =
  ({ header }: ListData) =>
  (one: ListRow, other: ListRow): boolean => {
    const inRow = (column: FormField, row: ListRow) =>
      ({ ...column, value: row[column.field_sign] }) as FormField
    return header.every((column) => !changeOf(inRow(column, one), inRow(column, other)))
  }

/** A row that has not been saved yet has no id. */
function rowRules(table: ListData) {
  const isSame = areAlike(table)
  const isOne = (one: ListRow, other: ListRow) =>
    one.id || other.id ? one.id === other.id : isSame(one, other)
  return { isOne, isSame }
}

function mergeTables(tables: Versions<ListData>, decide: Decide<ListRow | undefined>): ListData {
  const { present } = tables
  const rows = partOf(tables, ({ rowData }) => rowData)
  const rowData = mergeEntries<ListRow>(rows, { ...rowRules(present), decide })
  return { ...present, rowData, summation: sumsOf({ ...present, rowData }) }
}

function lineOfRow({ header }: ListData, row?: ListRow): string {
  if (!row) return '已删除'
  return header.flatMap((column) => lineOf(column, row[column.field_sign]) || []).join('，')
}

/** The edit log leaves out most of what a page draws itself, and the cells of a new column. Here both count. */
const isSameField = (one: FormField, other: FormField) =>
  one.element === 'slot'
    ? isSameData(enteredRows(one.value), enteredRows(other.value))
    : !changeOf(one, other) && !changeOf(other, one)

/** The page may draw rows, or a text in HTML. */
const shownIn = (field: FormField) =>
  field.element === 'slot'
    ? planText(field.value) || previewOf(textOf(field.value)).text
    : lineOf(field, field.value)

/** What changes without the value: a choice shows and hides other fields, and a picture is taken again. */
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

function takeFirst<Entry>(entries: Entry[], fits: (entry: Entry) => boolean): Entry | undefined {
  const index = entries.findIndex(fits)
  return index < 0 ? undefined : entries.splice(index, 1)[0]
}

const takeId = (row: ListRow, { id, pk_id }: ListRow): ListRow => Object.assign(row, { id, pk_id })

/** New rows that have arrived without an answer get their ids, or the next save would store them once more. */
function learnIds({ loaded, own: sent, present }: Versions<ListData>, edited: ListData): void {
  const isSame = areAlike(present)
  const known = [...loaded.rowData, ...sent.rowData]
  const added = present.rowData.filter(({ id }) => !known.some((row) => row.id === id))
  const arrived = sent.rowData.filter((row) => {
    const stored = row.id ? undefined : takeFirst(added, (other) => isSame(row, other))
    return stored && takeId(row, stored)
  })
  // What stands as it was sent comes before what has been changed since.
  for (const fits of [isSame, () => true])
    for (const row of edited.rowData) {
      const stored = row.id ? undefined : takeFirst(arrived, (other) => fits(row, other))
      if (stored) takeId(row, stored)
    }
}

/** `baseVersion` for the fields of a form. `edited` is what the user has made of them since, and gets the new rows' ids. */
export function baseFields(
  { loaded, own: sent, present }: Versions<readonly FormField[]>,
  edited: readonly FormField[],
): FormField[] {
  return loaded.map((before, index) => {
    const [mine, now, latest] = [sent[index], present[index], edited[index]]
    if (mine?.id !== before.id || now?.id !== before.id) return before
    const versions = { loaded: before, own: mine, present: now }
    const [tables, idOf] = [tablesIn(versions), ENTRY_IDS[now.element]]
    if (tables) {
      if (latest && isTable(latest)) learnIds(tables, latest.listData)
      const rows = partOf(tables, ({ rowData }) => rowData)
      const rowData = baseEntries(rows, rowRules(tables.present))
      return { ...before, listData: { ...tables.loaded, rowData } } as FormField
    }
    if (idOf) {
      const isOne = (one: Entry, other: Entry) => idOf(one) === idOf(other)
      const value = baseEntries(partOf(versions, entriesIn), { isOne, isSame: () => true })
      return { ...before, value } as FormField
    }
    return baseVersion(versions, isSameField)
  })
}

/** Where both have changed the same, the user's own stands if `keepsOwn`, else the present one. */
export function mergeFields(
  { loaded, own, present }: Versions<readonly FormField[]>,
  keepsOwn: boolean,
): { fields: FormField[]; clashes: Clash[] } {
  const clashes: Clash[] = []

  function choose<Version>(title: string, versions: Versions<Version>, textOf: (version: Version) => string) {
    clashes.push({ title, own: textOf(versions.own), present: textOf(versions.present) })
    return keepsOwn ? versions.own : versions.present
  }

  function chooseRow(title: string, table: ListData, rows: Versions<ListRow | undefined>) {
    const row = choose(title, rows, (held) => lineOfRow(table, held))
    // One that is gone from the server can only come back as a new one.
    return row && !rows.present ? { ...row, id: undefined, pk_id: '' } : row
  }

  function decide(versions: Versions<FormField>): FormField {
    const { loaded: before, own: mine, present: now } = versions
    // What the script has made of older values, it makes anew.
    if (!new Cell(mine).isTouched) return now
    const merged = { ...now }
    const [tables, idOf] = [tablesIn(versions), ENTRY_IDS[now.element]]
    if (tables) {
      const listData = mergeTables(tables, (rows) => chooseRow(now.title, tables.present, rows))
      Object.assign(merged, { listData })
    } else if (idOf) {
      Object.assign(merged, { value: mergeMembers(partOf(versions, entriesIn), idOf) })
    } else if (isOn(before.isHidden) && isOn(mine.isHidden)) {
      // What is never in sight belongs to a field that is, as an id does to its name.
      return keepsOwn ? mine : now
    } else {
      return choose(now.title, versions, shownIn)
    }
    touch(merged)
    return merged
  }

  const merged = present.map((now, index) => {
    const [before, mine] = [loaded[index], own[index]]
    if (!before || mine?.id !== now.id) return now
    const versions = { loaded: before, own: mine, present: now }
    return withLooks(mergeVersions(versions, isSameField, decide), mergeData(partOf(versions, looksOf)))
  })

  // Each option has fields of its own. Where two people have chosen, only those of the option that stands may show.
  const fields = [...merged]
  merged.forEach((choice, at) => {
    const [mine, now] = [own[at], present[at]].map((held) => textOf(held?.value))
    if (choice.element !== 'Choice' || mine === now) return
    const standing = textOf(choice.value) === now ? present : own
    for (const [index, field] of merged.entries())
      if (isSteeredBy(field, choice)) fields[index] = standing[index] ?? field
  })
  return { fields, clashes }
}

/** Whether these fields hold neither what the user had made of them nor what others have, but some of both. */
export function areMixed(
  merged: readonly FormField[],
  { own, present }: Omit<Versions<readonly FormField[]>, 'loaded'>,
  isMeant: (field: FormField) => boolean,
): boolean {
  const isAsIn = (version: readonly FormField[]) =>
    merged.every((field, index) => {
      const other = version[index]
      return !isMeant(field) || (other !== undefined && isSameField(field, other))
    })
  return !isAsIn(own) && !isAsIn(present)
}

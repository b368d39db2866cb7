// Brings together what this user and others have made of one record since it was loaded.
import { toRaw } from 'vue'
import {
  deepCloneByJSON,
  isObject,
  isOn,
  isSameData,
  mergeData,
  mergeEntries,
  mergeMembers,
  mergeVersions,
  textOf,
  type Versions,
} from '@/lib'
import type { Field, FormField, ListData, ListRow } from '@/server'
import { previewOf } from '@/widgets'
import { Cell, touch } from './cell'
import { changeOf, planText } from './comparisonFields'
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

/** New rows as they were sent, since the answer that knows their ids may be lost. */
const sentRows = new WeakMap<ListRow, ListRow>()

export function noteSent(fields: readonly FormField[]): void {
  const rows = fields.flatMap((field) => (isTable(field) ? field.listData.rowData : []))
  for (const row of rows) if (!row.id) sentRows.set(toRaw(row), deepCloneByJSON(row))
}

/** Those that have arrived all the same are known by their ids from now on, or they would be stored twice. */
function knowArrived(
  { loaded, own, present }: Versions<readonly ListRow[]>,
  isSame: (one: ListRow, other: ListRow) => boolean,
): Versions<readonly ListRow[]> {
  const known = [...loaded]
  const arrived = new Set(present.filter(({ id }) => id && ![...loaded, ...own].some((row) => row.id === id)))
  const rows = own.map((row) => {
    // After a reload nobody knows what was sent.
    const sent = sentRows.get(toRaw(row)) ?? row
    const stored = row.id ? undefined : [...arrived].find((other) => isSame(sent, other))
    if (!stored) return row
    arrived.delete(stored)
    known.push(stored)
    return { ...row, id: stored.id, pk_id: stored.pk_id }
  })
  return { loaded: known, own: rows, present }
}

function mergeTables(tables: Versions<ListData>, decide: Decide<ListRow | undefined>): ListData {
  const { loaded, own, present } = tables
  const inRow = (column: FormField, row: ListRow) =>
    ({ ...column, value: row[column.field_sign] }) as FormField
  const isSame = (one: ListRow, other: ListRow) =>
    present.header.every((column) => !changeOf(inRow(column, one), inRow(column, other)))
  const rows = { loaded: loaded.rowData, own: own.rowData, present: present.rowData }
  const rowData = mergeEntries<ListRow>(knowArrived(rows, isSame), {
    // A row that has not been saved yet has no id.
    isOne: (one, other) => (one.id || other.id ? one.id === other.id : isSame(one, other)),
    isSame,
    decide,
  })
  return { ...present, rowData, summation: sumsOf({ ...present, rowData }) }
}

function lineOfRow({ header }: ListData, row?: ListRow): string {
  if (!row) return '已删除'
  return header.flatMap((column) => lineOf(column, row[column.field_sign]) || []).join('，')
}

/**
 * The edit log leaves out most of what a page draws itself, and takes a row that has an id for one that was there already.
 * Here both count.
 */
const isSameField = (one: FormField, other: FormField) =>
  one.element === 'slot' ? isSameData(one.value, other.value) : !changeOf(one, other) && !changeOf(other, one)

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

  function chooseRow({ title, listData }: Field<'List'>, rows: Versions<ListRow | undefined>) {
    const row = choose(title, rows, (held) => lineOfRow(listData, held))
    // One that is gone from the server can only come back as a new one.
    return row && !rows.present ? { ...row, id: undefined, pk_id: '' } : row
  }

  function decide(versions: Versions<FormField>): FormField {
    const { loaded: before, own: mine, present: now } = versions
    // What the script has made of older values, it makes anew.
    if (!new Cell(mine).isTouched) return now
    const [merged, idOf] = [{ ...now }, ENTRY_IDS[now.element]]
    if (isTable(before) && isTable(mine) && isTable(merged)) {
      const tables = { loaded: before.listData, own: mine.listData, present: merged.listData }
      merged.listData = mergeTables(tables, (rows) => chooseRow(merged, rows))
    } else if (idOf) {
      const lists = { loaded: entriesIn(before), own: entriesIn(mine), present: entriesIn(now) }
      Object.assign(merged, { value: mergeMembers(lists, idOf) })
    } else if (isOn(before.isHidden) && isOn(mine.isHidden)) {
      // What is never in sight belongs to a field that is, as an id does to its name.
      return keepsOwn ? mine : now
    } else {
      return choose(now.title, versions, shownIn)
    }
    touch(merged)
    return merged
  }

  const fields = present.map((now, index) => {
    const [before, mine] = [loaded[index], own[index]]
    if (!before || mine?.id !== now.id) return now
    const looks = { loaded: looksOf(before), own: looksOf(mine), present: looksOf(now) }
    const merged = mergeVersions({ loaded: before, own: mine, present: now }, isSameField, decide)
    return withLooks(merged, mergeData(looks))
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

// Brings together what this user and others have made of one record since it was loaded.
import { isOn } from '@/lib'
import type { Field, FormField, ListData, ListRow } from '@/server'
import { Cell, touch } from './cell'
import { changeOf } from './comparisonFields'
import { sumsOf } from './tables'
import { filesOf, lineOf } from './values'

interface Versions<Version> {
  loaded: Version
  own: Version
  /** As the server has it now. */
  present: Version
}

type IsSame<Version> = (one: Version, other: Version) => boolean
type Decide<Version> = (versions: Versions<Version>) => Version

/** What the user has changed, and somebody else to something else. */
export interface Clash {
  title: string
  own: string
  present: string
}

/** A change wins over none. Where both have made one, it is for `decide`. */
function merge<Version>(versions: Versions<Version>, isSame: IsSame<Version>, decide: Decide<Version>) {
  const { loaded, own, present } = versions
  if (isSame(loaded, present)) return own
  return isSame(loaded, own) || isSame(own, present) ? present : decide(versions)
}

/** The same for each file or row of a list. One that is missing has been removed, or not been added yet. */
function mergeEntries<Entry extends { id?: string }>(
  { loaded, own, present }: Versions<readonly Entry[]>,
  isSame: IsSame<Entry>,
  decide: Decide<Entry | undefined>,
): Entry[] {
  const within = (entries: readonly Entry[], wanted: Entry) =>
    entries.find((entry) => (wanted.id ? entry.id === wanted.id : !entry.id && isSame(entry, wanted)))
  const isLeft = (one?: Entry, other?: Entry) => (one && other ? isSame(one, other) : one === other)

  const added = own.filter((entry) => !within(present, entry))
  return [
    ...present.map((entry) => ({ loaded: within(loaded, entry), own: within(own, entry), present: entry })),
    ...added.map((entry) => ({ loaded: within(loaded, entry), own: entry, present: undefined })),
  ].flatMap((versions) => merge<Entry | undefined>(versions, isLeft, decide) ?? [])
}

function mergeFiles({ loaded, own, present }: Versions<unknown>) {
  const files = { loaded: filesOf(loaded), own: filesOf(own), present: filesOf(present) }
  // A file never changes, so it is there or it is not.
  return mergeEntries(
    files,
    () => true,
    (file) => file.present,
  )
}

function mergeTables(tables: Versions<ListData>, decide: Decide<ListRow | undefined>): ListData {
  const { loaded, own, present } = tables
  const inRow = (column: FormField, row: ListRow) =>
    ({ ...column, value: row[column.field_sign] }) as FormField
  const rowData = mergeEntries<ListRow>(
    { loaded: loaded.rowData, own: own.rowData, present: present.rowData },
    (one, other) => present.header.every((column) => !changeOf(inRow(column, one), inRow(column, other))),
    decide,
  )
  return { ...present, rowData, summation: sumsOf({ ...present, rowData }) }
}

function lineOfRow({ header }: ListData, row?: ListRow): string {
  if (!row) return '已删除'
  return header.flatMap((column) => lineOf(column, row[column.field_sign]) || []).join('，')
}

const isSameField = (one: FormField, other: FormField) =>
  !changeOf(one, other) && isOn(one.isHidden) === isOn(other.isHidden)

const isTable = (field: FormField): field is Field<'List'> => field.element === 'List'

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
    const merged = { ...now }
    if (isTable(before) && isTable(mine) && isTable(merged)) {
      const tables = { loaded: before.listData, own: mine.listData, present: merged.listData }
      merged.listData = mergeTables(tables, (rows) => chooseRow(merged, rows))
    } else if (merged.element === 'File') {
      Object.assign(merged, {
        value: mergeFiles({ loaded: before.value, own: mine.value, present: now.value }),
      })
    } else {
      return choose(now.title, versions, (field) => lineOf(field, field.value))
    }
    touch(merged)
    return merged
  }

  const fields = present.map((now, index) => {
    const [before, mine] = [loaded[index], own[index]]
    return before && mine?.id === now.id
      ? merge({ loaded: before, own: mine, present: now }, isSameField, decide)
      : now
  })
  return { fields, clashes }
}

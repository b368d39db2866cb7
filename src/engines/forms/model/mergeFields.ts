// Brings together what this user and others have made of one record since it was loaded.
import { isOn, mergeEntries, mergeVersions, type Versions } from '@/lib'
import type { Field, FormField, ListData, ListRow } from '@/server'
import { Cell, touch } from './cell'
import { changeOf } from './comparisonFields'
import { sumsOf } from './tables'
import { filesOf, lineOf } from './values'

type Decide<Version> = (versions: Versions<Version>) => Version

/** What the user has changed, and somebody else to something else. */
export interface Clash {
  title: string
  own: string
  present: string
}

function mergeFiles({ loaded, own, present }: Versions<unknown>) {
  const files = { loaded: filesOf(loaded), own: filesOf(own), present: filesOf(present) }
  return mergeEntries(files, {
    isOne: (file, other) => file.id === other.id,
    // A file never changes, so it is there or it is not.
    isSame: () => true,
    decide: (file) => file.present,
  })
}

function mergeTables(tables: Versions<ListData>, decide: Decide<ListRow | undefined>): ListData {
  const { loaded, own, present } = tables
  const inRow = (column: FormField, row: ListRow) =>
    ({ ...column, value: row[column.field_sign] }) as FormField
  const isSame = (one: ListRow, other: ListRow) =>
    present.header.every((column) => !changeOf(inRow(column, one), inRow(column, other)))
  const rows = { loaded: loaded.rowData, own: own.rowData, present: present.rowData }
  const rowData = mergeEntries<ListRow>(rows, {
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
      ? mergeVersions({ loaded: before, own: mine, present: now }, isSameField, decide)
      : now
  })
  return { fields, clashes }
}

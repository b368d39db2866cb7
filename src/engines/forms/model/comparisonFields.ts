// The changes between a form as it was loaded and as it is now, for the record's edit log.
import { filesOf } from '@/engines/media'
import {
  amountKey,
  amountOf,
  deepCloneByJSON,
  isObject,
  isOn,
  isSameData,
  takeFirst,
  textOf,
  toDecimal,
  toFixedCopy,
} from '@/lib'
import type { Field, FieldChange, FileChange, FormField, ListChange, ListRow, ValueChange } from '@/server'
import { levelsOf } from '@/widgets'
import { FIELD_SIGN } from './knownFields'
import { detailOf, holdsAmount, isMultiple, lineOf, peopleIn, siteOf } from './values'

const PLANS: string[] = [FIELD_SIGN.datePlan, FIELD_SIGN.departmentPlan]

function isZeroLike(cell: unknown): boolean {
  return cell === false || (cell != null && !isObject(cell) && toDecimal(textOf(cell))?.eq(0) === true)
}

/** A row's cell as a field of its own. The server may write null for an empty cell. */
export const fieldInRow = (column: FormField, row: ListRow) =>
  ({ ...column, value: row[column.field_sign] ?? '' }) as FormField

function cellChanges(old: ListRow, row: ListRow, list: Field<'List'>): ValueChange[] {
  return Object.entries(old).flatMap(([field_sign, oldVal]) => {
    const column = list.listData.header.find((held) => held.field_sign === field_sign)
    const value = row[field_sign]
    if (!column || isSameData(oldVal, value) || (isZeroLike(oldVal) && isZeroLike(value))) return []
    if (!changeOf(fieldInRow(column, old), fieldInRow(column, row))) return []
    const { element: type, title } = column
    return { type, elType: list.type ?? false, title, field_sign, id: old.id ?? '', value, oldVal }
  })
}

function listChange(old: Field<'List'>, now: Field<'List'>): ListChange | undefined {
  const [oldRows, rows] = [old.listData.rowData, now.listData.rowData]
  const counterpart = ({ id }: ListRow) => (id ? rows.find((row) => row.id === id) : undefined)
  const isOne = (held: ListRow, row: ListRow) =>
    row.id ? held.id === row.id : !held.id && isSameData(held, row)

  const dels = oldRows.filter((row) => row.id && !counterpart(row))
  const left = [...oldRows]
  const adds = rows.filter((row) => !takeFirst(left, (held) => isOne(held, row)))
  const edits = oldRows
    .map((row, index) => ({ index: index + 1, value: cellChanges(row, counterpart(row) ?? row, now) }))
    .filter(({ value }) => value.length > 0)
  if (dels.length + adds.length + edits.length === 0) return undefined
  return { field_sign: old.field_sign, id: old.id, title: old.title, type: 'List', dels, edits, adds }
}

function fileChange(old: FormField, now: FormField): FileChange | undefined {
  const onlyIn = (one: FormField, other: FormField) => {
    const others = new Set(filesOf(other.value).map(({ id }) => id))
    return filesOf(one.value)
      .filter(({ id }) => !others.has(id))
      .map(({ id, title, type }) => ({ id, title, type }))
  }
  const [dels, adds] = [onlyIn(old, now), onlyIn(now, old)]
  if (dels.length + adds.length === 0) return undefined
  return { type: 'File', field_sign: old.field_sign, id: old.id, title: old.title, dels, adds }
}

/** Rows of a plan in which nothing has been entered are not stored. */
export const enteredRows = (plan: unknown): unknown =>
  Array.isArray(plan) ? plan.filter((row) => !isObject(row) || Object.values(row).some(Boolean)) : plan

function planText(plan: unknown): string {
  const rows = [enteredRows(plan)].flat().filter(isObject)
  return rows.map((row) => `${textOf(row.kemu)}计划金额：${textOf(row.jihuajine)}`).join('；')
}

/** By what two versions of a field are compared. */
function comparedValue(field: FormField): unknown {
  const { element, field_sign, value } = field
  // Another spelling is no change: a save writes "0" for an empty amount, and a sum is a number, not a text.
  if (holdsAmount(field)) return amountKey(value)
  if (element === 'Switch') return isOn(value)
  if (element === 'Site') return [...levelsOf(siteOf(value)), detailOf(value)]
  if (element === 'slot') return PLANS.includes(field_sign) ? enteredRows(value) : undefined
  const people = peopleIn(value)
  if (people.length > 0) return people.map(({ id }) => id)
  return value == null ? value : textOf(value)
}

function loggedValue(field: FormField): unknown {
  if (field.element === 'slot') return planText(field.value)
  const people = peopleIn(field.value)
  if (people.length > 0) return people.map(({ name }) => name).join(',')
  if (field.element === 'Money' && typeof field.value === 'number') return toFixedCopy(amountOf(field.value))
  return field.element === 'Switch' || isMultiple(field) ? lineOf(field, field.value) : field.value
}

/** What an edit log says of a field. Nothing if its value is still the same. */
export function changeOf(old: FormField, now: FormField): FieldChange | undefined {
  if (old.element === 'List' && now.element === 'List') return listChange(old, now)
  if (old.element === 'File') return fileChange(old, now)
  if (isSameData(comparedValue(old), comparedValue(now))) return undefined
  const { element: type, field_sign, id, status, title, isHidden } = old
  const [oldVal, value] = [loggedValue(old) ?? '', loggedValue(now)]
  return { type, field_sign, id, oldVal, value, status, title, isHidden, elType: old.type ?? false }
}

export function comparisonFields(loaded: readonly FormField[], edited: readonly FormField[]): FieldChange[] {
  const compared = loaded.filter(
    (old) => isOn(old.status) && !isOn(old.isHidden) && old.element !== 'Caption',
  )
  const changes = compared.flatMap((old) => {
    const now = edited.find(({ id }) => id === old.id)
    return (now && changeOf(old, now)) ?? []
  })
  return deepCloneByJSON(changes)
}

// What a pick in one field does to the others.
import { deepCloneByJSON, isOn, textOf } from '@/lib'
import type { Field, FillRule, FormField, ListData, ListRow } from '@/server'
import { Cell } from './cell'
import { blankRow } from './tables'
import { heldValue, isSet } from './values'

type Picked = Record<string, unknown>

function relatedTo(choice: Field<'Choice'>, fields: readonly FormField[]): FormField[] {
  const ids = choice.relationShow?.[textOf(choice.value)]
  return Array.isArray(ids) ? fields.filter(({ id }) => ids.includes(id)) : []
}

/** A choice that was hidden brings its own fields along. */
export function showRelated(choice: Field<'Choice'>, fields: readonly FormField[]): void {
  for (const field of relatedTo(choice, fields)) {
    const wasHidden = isOn(field.isHidden)
    Object.assign(field, { isRequired: 1, isHidden: false })
    if (wasHidden && field.element === 'Choice') showRelated(field, fields)
  }
}

/** Whether a choice in sight has an option chosen that shows the field. */
const isAsked = (field: FormField, fields: readonly FormField[]) =>
  fields.some(
    (choice) =>
      choice.element === 'Choice' && !isOn(choice.isHidden) && relatedTo(choice, fields).includes(field),
  )

/** Takes an option. What no chosen option shows any more is hidden and emptied. A hidden choice takes its fields with it. */
export function chooseOption(cell: Cell<Field<'Choice'>>, label: string, fields: readonly FormField[]): void {
  if (cell.place || isSet(cell.field.isDict)) return cell.enter(label)
  const left = relatedTo(cell.field, fields)
  cell.enter(label)
  for (const field of left) {
    if (field.id === cell.field.id || isAsked(field, fields)) continue
    if (field.element === 'Choice') left.push(...relatedTo(field, fields))
    Object.assign(field, { isRequired: '0', isHidden: true })
    new Cell(field).empty()
  }
  showRelated(cell.field, fields)
}

/** Where the picked record has no value, the field is emptied: an old supplier's number must not stay with a new name. */
export function applyFillRules(rules: readonly FillRule[], picked: Picked, targets: readonly Cell[]): void {
  for (const { id, val } of rules) {
    const value = deepCloneByJSON(picked[val])
    for (const cell of targets.filter(({ field }) => field.id === id && field.element !== 'List'))
      cell.enter(cell.place ? (value ?? '') : heldValue(cell.field, value))
  }
}

/** The first record fills `row`. Each further record gets a new row below. The rules name the columns by `field_sign`. */
export function linkedLists(
  records: Picked[],
  rules: readonly FillRule[],
  table: ListData,
  row: ListRow,
): void {
  const rows = records.map((record, index) => {
    const target = index === 0 ? row : blankRow(table)
    for (const { id, val } of rules) {
      for (const { field_sign } of table.header.filter((column) => [id, val].includes(column.field_sign)))
        target[field_sign] = deepCloneByJSON(record[val]) ?? ''
    }
    return target
  })
  table.rowData.splice(table.rowData.indexOf(row) + 1, 0, ...rows.slice(1))
}

// The checks before a save, and the fields as a save carries them.
import { filesOf } from '@/engines/media'
import { isBlank, isEmpty, isOn, readAmount, regexRuleFn, textOf } from '@/lib'
import type { Field, FormField, ListData, SubmitField } from '@/server'
import { Cell, cellsOfRow } from './cell'
import { TAX_TITLES } from './knownFields'
import { layoutOf, computeSums } from './tables'
import { detailOf, holdsAmount, isMultiple, isSet, labelsOf, regionNames } from './values'

export interface Fault {
  message: string
  /** The faulty cell first, then the table that holds it. */
  cells: Cell[]
}

function lacksSite({ showDetail }: Field<'Site'>, value: unknown): boolean {
  return !regionNames(value)[0] || (showDetail !== false && !detailOf(value))
}

/** The amount "0" counts as missing, since a save writes that for an empty one. An amount typed as 0 reads "0.00". */
function isMissing({ field, value, place, isRequired }: Cell): boolean {
  if (!isRequired) return false
  if (field.element === 'Site') return lacksSite(field, value)
  if (TAX_TITLES.includes(field.title) && (value === 0 || value === '0')) return false
  // A row that was saved before its table got this column has no such cell, and passes.
  if (place) return isBlank(value)
  if (field.element === 'List') return field.listData.rowData.length === 0
  if (field.element === 'File') return filesOf(value).length === 0
  return isEmpty(value) || (field.element === 'Money' && value === '0')
}

function missingTextOf(field: FormField): string {
  const hasDetail = field.element === 'Site' && field.showDetail !== false
  return `${field.title}${hasDetail ? '和详细地址' : ''}不能为空！`
}

/** The message for a text that breaks its `baseRules`. An unknown rule allows any text. */
export function brokenRule({ title, baseRules = '' }: Pick<FormField, 'title' | 'baseRules'>, text: string) {
  const rule = regexRuleFn(baseRules)
  return rule && !rule.regex.test(text) ? `请正确输入【${title}】${rule.tip}` : undefined
}

/** Whether an amount field holds something else. Hidden and read-only fields pass, since the user could not mend them. */
function isNoAmount({ field, value, isEditable, isHidden }: Cell): boolean {
  return holdsAmount(field) && isEditable && !isHidden && readAmount(value) === undefined
}

export function faultInCell(cell: Cell, missingText = missingTextOf): Fault | undefined {
  if (isMissing(cell)) return { message: missingText(cell.field), cells: [cell] }
  return isNoAmount(cell) ? { message: `请正确输入【${cell.field.title}】`, cells: [cell] } : undefined
}

function faultOf(field: FormField, missingText: typeof missingTextOf): Fault | undefined {
  const cell = new Cell(field)
  const fault = faultInCell(cell, missingText)
  if (fault) return fault
  if (field.element === 'List') {
    // A table that waits for an option has a blank row already, which nobody can fill in.
    if (isOn(field.isHidden)) return undefined
    const inRows = field.listData.rowData.flatMap((row) => cellsOfRow(field, row))
    const inRow = inRows.map((held) => faultInCell(held, missingText)).find(Boolean)
    return inRow && { ...inRow, cells: [...inRow.cells, cell] }
  }
  const message = isEmpty(field.value) ? undefined : brokenRule(field, cell.text)
  return message ? { message, cells: [cell] } : undefined
}

export function findFault(fields: readonly FormField[], missingText = missingTextOf): Fault | undefined {
  return fields.map((field) => faultOf(field, missingText)).find(Boolean)
}

const savedAmount = (value: unknown) => (isEmpty(value) ? '0' : value)

function savedTable(field: Field<'List'>): ListData {
  const { listData } = field
  const rowData = listData.rowData.map(({ up, action, ...row }) => row)
  // A table with a page of rows has its sums already, and a script may have changed them. Others are added up here.
  return {
    ...listData,
    rowData,
    summation: layoutOf(field) === 'page' ? listData.summation : computeSums(listData),
  }
}

function contentOf(field: FormField): Partial<SubmitField> {
  if (field.element === 'Caption') return {}
  if (field.element === 'List') return { listData: savedTable(field) }
  if (field.element === 'File') return { value: filesOf(field.value).map(({ id }) => id) }
  if (field.element === 'Money') return { value: savedAmount(field.value) }
  if (field.element === 'Site') return { value: field.value }
  const value = isMultiple(field) ? textOf(labelsOf(field.value)) : field.value
  return { value, isAutomatic: isSet(field.isAutomatic) ? field.isAutomatic : undefined }
}

/** The `table_field` of a save, made of checked fields. */
export function transformSubmitData(fields: readonly FormField[]): SubmitField[] {
  return fields.map((field) => {
    const { id, element, field_sign } = field
    return { id, element, field_sign, ...contentOf(field) }
  })
}

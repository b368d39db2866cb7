import { toRaw } from 'vue'
import { isOn, textOf } from '@/lib'
import type { Field, FieldKind, FormField, ListData, ListRow } from '@/server'
import { layoutOf } from './tables'
import { heldValue } from './values'

/** What only shows something, and a switch, whose answer is yes or no. */
const NEVER_MISSING = ['Caption', 'Description', 'Img', 'Switch']

const keys = new WeakMap<object, string>()
let lastKey = 0

/** Tells a field or a row from all others for as long as it lives. Ids do not: they repeat, and new rows have none. */
export function keyOf(record: object): string {
  const raw = toRaw(record)
  const key = keys.get(raw) ?? String(++lastKey)
  keys.set(raw, key)
  return key
}

export const touch = (field: FormField): void => void (field.isTouched = true)
export const untouch = (field: FormField): boolean => delete field.isTouched

interface RowPlace {
  list: Field<'List'>
  row: ListRow
}

/** Where one value lives: in its field, or in a row under its column's `field_sign`. */
export class Cell<F extends FormField = FormField> {
  readonly field: F
  readonly place: RowPlace | undefined
  readonly key: string

  constructor(field: F, place?: RowPlace) {
    this.field = field
    this.place = place
    this.key = place ? `${keyOf(place.row)}.${keyOf(field)}` : keyOf(field)
  }

  /** The cell's own key, then those of the row and the table that hold it. */
  get keys(): string[] {
    return [this.key, ...(this.place ? [this.place.row, this.place.list].map(keyOf) : [])]
  }

  get value(): unknown {
    return this.place ? this.place.row[this.field.field_sign] : this.field.value
  }

  get text(): string {
    return textOf(this.value)
  }

  /** On the page of rows, all columns follow their table. Inside the form, a column can also be read-only by itself. */
  get isEditable(): boolean {
    const list = this.place?.list
    if (!list) return isOn(this.field.status)
    return isOn(list.status) && (layoutOf(list) === 'page' || isOn(this.field.status))
  }

  /** A switch is hidden by its class only. */
  get isHidden(): boolean {
    const { element, isHidden, customClass } = this.field
    return (
      (element !== 'Switch' && isOn(isHidden)) || (customClass ? /(^|\s)hide(\s|$)/.test(customClass) : false)
    )
  }

  get isRequired(): boolean {
    return isOn(this.field.isRequired) && !NEVER_MISSING.includes(this.field.element)
  }

  /** Whether the field's picker offers to empty it. */
  get canClear(): boolean {
    return this.text !== '' && !this.isRequired
  }

  is<Kind extends FieldKind>(kind: Kind): this is Cell<Field<Kind>> {
    return this.field.element === kind
  }

  /** Takes what the user has typed or picked. */
  enter(value: unknown): void {
    touch(this.place?.list ?? this.field)
    this.compute(value)
  }

  /** Takes what the form or its script computes. Unlike `enter`, this is no change by the user. */
  compute(value: unknown): void {
    if (this.place) this.place.row[this.field.field_sign] = value
    else Object.assign(this.field, { value })
  }

  empty(): void {
    const field: FormField = this.field
    if (field.element === 'List') {
      touch(field)
      Object.assign(field.listData, { rowData: [], summation: {} })
    } else this.enter(heldValue(field))
  }

  rowCells(): Cell[] {
    return this.place ? cellsOfRow(this.place.list, this.place.row) : []
  }
}

const rowCells = new WeakMap<ListRow, { table: ListData; cells: Cell[] }>()

/** The same cells each time, so that drawing one more row does not draw the others again. */
export function cellsOfRow(list: Field<'List'>, row: ListRow): Cell[] {
  const table = list.listData
  const known = rowCells.get(row)
  if (known?.table === table) return known.cells
  const cells = table.header.map((column) => new Cell(column, { list, row }))
  rowCells.set(row, { table, cells })
  return cells
}

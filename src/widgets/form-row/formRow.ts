import type { SiteValue } from '@/server'
import type { PagePath, PageTable } from '@/shell'
import type { DateTimeType } from '../pickers/dateTime'

/** In the order in which they are drawn. */
const KINDS = ['avatar', 'text', 'gender', 'date', 'site_data', 'select', 'bringback', 'switch'] as const
export type RowKind = (typeof KINDS)[number]

const KIND_OF_PARAM = new Map<string, RowKind>([
  ['avatar', 'avatar'],
  ['username', 'text'],
  ['gender', 'gender'],
  ['birthday', 'date'],
  ['site_data', 'site_data'],
])

export interface RowEntry {
  name: string
  value: string | number
  active?: number
}

/** What a page answers to a bring-back row. */
export interface BroughtBack {
  /** The text for the row. */
  value: string
  item?: unknown
  checkValuesKeys?: unknown
}

type BringBackPath = {
  [Path in PagePath]: PageTable[Path]['answer'] extends BroughtBack ? Path : never
}[PagePath]

export interface FormRow {
  title: string
  /** The field's key. "avatar", "username", "gender", "birthday" and "site_data" also choose the kind. */
  param: string
  kwType?: RowKind
  required?: boolean
  /** The row writes it, except for the text kind and the select kind, which marks its `data`. */
  value?: string | number | SiteValue | null
  placeholder?: string
  disabled?: boolean
  /** A tap on the text reports `rightFn`. */
  hasClick?: boolean
  rightBtn?: string
  /** The keyboard for a text, such as "decimal" for an amount. */
  inputMode?: 'decimal' | 'numeric' | 'tel'
  dataType?: DateTimeType
  /** What stands before a date's text. */
  prefix?: string
  clearBtn?: boolean
  data?: RowEntry[]
  /** Without it, a tap on a bring-back row reports `rightFn`, and the page asks and writes the value. */
  toUrl?: BringBackPath
  /** The query of `toUrl`. */
  getOption?: PageTable[BringBackPath]['query']
  hideRIcon?: boolean
  showRIcon?: boolean
}

/** What a row's control reports. */
export interface RowInput {
  value: unknown
  /** The picked entry of a select row; the row itself for a bring-back row. */
  itemData?: RowEntry | FormRow
  checkValuesKeys?: unknown
  /** The new avatar, which the page uploads. */
  file?: File
}

export interface RowChange extends RowInput {
  mainData: FormRow
  param: string
}

export function kindsOf({ param, kwType }: FormRow): RowKind[] {
  return KINDS.filter((kind) => kind === kwType || kind === KIND_OF_PARAM.get(param))
}

export function textOf({ value }: FormRow): string {
  return Array.isArray(value) ? '' : String(value ?? '')
}

/** The page's record always holds what its row shows. */
export function writeValue(row: FormRow, value: FormRow['value']): RowInput {
  row.value = value
  return { value }
}

/** The last active entry, else the first. */
export function activeIndex({ data = [] }: FormRow): number {
  return Math.max(data.map(({ active }) => Boolean(active)).lastIndexOf(true), 0)
}

export function activate({ data = [] }: FormRow, index: number): RowInput {
  data.forEach((entry, at) => (entry.active = at === index ? 1 : 0))
  return { value: data[index]?.value, itemData: data[index] }
}

// The server is loose with its types: an empty list may come as "", a number as a text. Values are read through these.
import { isObject, isOn } from '@/lib'
import type { DictItem, Field, FormField, FormFile, FormFlag, SiteValue } from '@/server'
import { levelsOf } from '@/widgets'

/** For switches that the server may also write as a word. */
export const isSet = (flag: FormFlag | undefined) => Boolean(flag) && flag !== '0'

export function isBlank(value: unknown): boolean {
  return value === '' || value === 0 || value === false || (Array.isArray(value) && value.length === 0)
}

export const isEmpty = (value: unknown) => value == null || isBlank(value)

export const isMultiple = (field: FormField) => field.type === 'multiple'

export function textOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).join(',')
  if (isObject(value)) return textOf(value.name ?? value.title)
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
    ? String(value)
    : ''
}

/** How exactly a date is picked. */
export function precisionOf({ dateFields }: Pick<Field<'Data'>, 'dateFields'>) {
  return ({ year: 'year', month: 'year-month', day: 'date' } as const)[dateFields || 'day']
}

/** People are stored as records, and named in two ways. */
export function peopleIn(value: unknown): { id: string; name: string }[] {
  return [value].flat().flatMap((entry) => {
    const id = isObject(entry) ? textOf(entry.user_id ?? entry.workNo) : ''
    return isObject(entry) && id ? { id, name: textOf(entry.username ?? entry.userName) } : []
  })
}

export const labelOf = (option: string | DictItem) => textOf(isObject(option) ? option.dict_label : option)

export function labelsOf(value: unknown): string[] {
  return (Array.isArray(value) ? value.map(textOf) : textOf(value).split(',')).filter(Boolean)
}

/** A cell of a row holds one file, a field a list of them. */
export function filesOf(value: unknown): FormFile[] {
  return [value].flat().filter(isObject) as unknown as FormFile[]
}

export function siteOf(value: unknown): SiteValue {
  const parts = Array.isArray(value) ? (value as SiteValue) : []
  return [0, 1, 2, 3].map((index) => parts[index] ?? '')
}

export const regionNames = (value: unknown) => levelsOf(siteOf(value)).map(textOf)
export const detailOf = (value: unknown) => textOf(siteOf(value)[3])

/** A stored or picked value in the form that the field holds. Nothing gives its empty form. */
export function heldValue(field: FormField, value?: unknown): unknown {
  if (field.element === 'File') return filesOf(value)
  if (field.element === 'Site') return siteOf(value)
  return isMultiple(field) ? labelsOf(value) : (value ?? '')
}

/** Any value as one line, for where its own widget has no room. */
export function lineOf(field: FormField, value: unknown): string {
  if (field.element === 'Site') return [...regionNames(value), detailOf(value)].filter(Boolean).join(' ')
  if (field.element === 'Switch') return isOn(value) ? '是' : '否'
  return textOf(value)
}

/** What a read-only field shows in place of an empty value. */
export function hintOf({ prompt = '' }: FormField): string {
  return ['请选择...', '请输入...'].includes(prompt) ? '' : prompt
}

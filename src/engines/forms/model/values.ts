// The server is loose with its types: an empty list may come as "", a number as a text. Values are read through these.
import { filesOf } from '@/engines/media'
import { isObject, isOn, textOf } from '@/lib'
import type { DictItem, Field, FormField, FormFlag, SiteValue } from '@/server'
import { levelsOf } from '@/widgets'
import { FIELD_SIGN } from './knownFields'

/** For switches that the server may also write as a word. */
export const isSet = (flag: FormFlag | undefined) => Boolean(flag) && flag !== '0'

/** A later kind of field may be `multiple` as well, and hold more than labels. */
export const isMultiple = ({ element, type }: FormField) => element === 'Choice' && type === 'multiple'

/** An account number is typed as a number, but is none. */
export const holdsAmount = ({ element, field_sign }: FormField) =>
  element === 'Money' || (element === 'Num' && field_sign !== FIELD_SIGN.bankAccount)

export function precisionOf({ dataType, dateFields }: Pick<Field<'Data'>, 'dataType' | 'dateFields'>) {
  if (dataType === 'dateMonth') return 'year-month'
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

export function siteOf(value: unknown): SiteValue {
  const parts = Array.isArray(value) ? (value as SiteValue) : []
  return [0, 1, 2, 3].map((index) => parts[index] ?? '')
}

export const regionNames = (value: unknown) => levelsOf(siteOf(value)).map(textOf)
export const detailOf = (value: unknown) => textOf(siteOf(value)[3])

/** Turns a stored or picked value into what the field holds. Without a value, gives what an empty field holds. */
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

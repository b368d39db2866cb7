// The `id` of a criterion is the name of its parameter in the request.
import { getLocalTime } from '@/lib'
import type { Field, FieldKind, FormField, ListSearch } from '@/server'

export function criterion<Kind extends FieldKind>(
  element: Kind,
  id: string,
  title: string,
  own: Partial<Field<Kind>> = {},
): FormField {
  return { element, id, field_sign: id, title, ...own } as FormField
}

export const PROJECT = criterion('Textbox', 'project_name', '项目名称')
export const CONTRACT = criterion('Textbox', 'hetong', '合同名称')

/** Without the ranges that still lack an end. */
export function withWholeRanges(search: ListSearch = {}): ListSearch {
  const sent = Object.entries(search)
  return Object.fromEntries(sent.filter(([, { field_value }]) => [field_value].flat().every(Boolean)))
}

/** Both ends of a range are sent, an open end as an empty text. */
export function parametersOf(search: ListSearch = {}): Partial<Record<string, string | string[]>> {
  return Object.fromEntries(
    Object.entries(search).map(([id, { field_value }]) => [
      id,
      typeof field_value === 'string' ? field_value : field_value.map((bound) => bound ?? ''),
    ]),
  )
}

/** The day of a time in seconds. Empty without a time. */
export const dayOf = (seconds: number | string) => (Number(seconds) ? getLocalTime(seconds) : '')

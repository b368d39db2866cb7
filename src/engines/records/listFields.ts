// What the list of a built-in application is searched by, and whose units its cards show.
import type { DateCriterion, FormField, ListFields } from '@/server'

/** By `field_sign`. Its dates are ranges of their own kind, with these traits. */
export function listFieldsOf(
  fields: readonly FormField[],
  dates: Pick<DateCriterion, 'showsOpenEnd'> = {},
): ListFields {
  const criterionOf = (field: FormField) =>
    field.element === 'Data' ? { ...field, ...dates, element: 'Date' as const } : field
  return Object.fromEntries(fields.map((field) => [field.field_sign, criterionOf(field)]))
}

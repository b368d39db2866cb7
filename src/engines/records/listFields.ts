// The fields of a built-in application's list. The search offers them, and the cards show their units.
import type { DateCriterion, FormField, ListFields } from '@/server'

/** Gives the fields by `field_sign`. Each `Data` field becomes a `Date` criterion with the traits in `dates`. */
export function listFieldsOf(
  fields: readonly FormField[],
  dates: Pick<DateCriterion, 'showsOpenEnd'> = {},
): ListFields {
  const criterionOf = (field: FormField) =>
    field.element === 'Data' ? { ...field, ...dates, element: 'Date' as const } : field
  return Object.fromEntries(fields.map((field) => [field.field_sign, criterionOf(field)]))
}

// What the list of a built-in application is searched by, and whose units its cards show.
import type { FormField, ListFields, RecordList } from '@/server'

/** By `field_sign`. Its dates are ranges of their own kind. */
export function listFieldsOf(fields: readonly FormField[]): ListFields {
  return Object.fromEntries(
    fields.map((field) => [
      field.field_sign,
      field.element === 'Data' ? { ...field, element: 'Date' as const } : field,
    ]),
  )
}

/** Chooses between the `served` definitions and the application's own. */
export async function withListFields(
  answer: Promise<{ data: RecordList }>,
  choose: (served?: ListFields) => ListFields,
): Promise<{ data: RecordList }> {
  const { config, ...list } = (await answer).data
  return { data: { ...list, config: config && { ...config, field: choose(config.field) } } }
}

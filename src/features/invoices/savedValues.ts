import { textOf } from '@/lib'
import type { FormField } from '@/server'

/** The values to save, by the fields' `id`s. The server takes a value that is left out as emptied. */
export function savedValues(fields: readonly FormField[]): Partial<Record<string, string>> {
  const values = fields.map(({ id, value }) => [id, textOf(value)] as const)
  return Object.fromEntries(values.filter(([, text]) => text !== ''))
}

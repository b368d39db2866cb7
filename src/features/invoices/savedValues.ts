import { textOf } from '@/lib'
import type { FormField } from '@/server'

/** What these applications save: the values under the fields' `id`s. What is left out counts as emptied. */
export function savedValues(fields: readonly FormField[]): Partial<Record<string, string>> {
  const values = fields.map(({ id, value }) => [id, textOf(value)] as const)
  return Object.fromEntries(values.filter(([, text]) => text !== ''))
}

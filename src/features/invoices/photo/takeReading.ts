import type { Form } from '@/engines/forms'
import type { FormField } from '@/server'

/** Shows the picture beside the text that was read from it. */
export function showPicture(form: Form, url = ''): void {
  for (const field of form.fields.value) if (field.element === 'Photograph') field.url = url
}

/** The same for fields that are about to be loaded. If another picture was taken before a reload, that one comes back. */
export const withPicture = (fields: readonly FormField[], url = '') =>
  fields.map((field) => (field.element === 'Photograph' ? { ...field, url } : field))

/** Fills in what was read in a photo, by the fields' `id`s. Where nothing was read, the user's own words stay. */
export function takeReading(form: Form, found: object): void {
  const values = found as Partial<Record<string, unknown>>
  for (const cell of form.cells.value) {
    const value = values[cell.field.id]
    if (typeof value === 'number' || (typeof value === 'string' && value !== '')) cell.enter(String(value))
  }
}

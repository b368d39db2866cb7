import type { Form } from '@/engines/forms'
import { textOf } from '@/lib'
import type { FormField } from '@/server'

/** Shows the picture beside the text that was read from it. */
export function showPicture(form: Form, url = ''): void {
  for (const field of form.fields.value) if (field.element === 'Photograph') field.url = url
}

/** The same for fields that are about to be loaded. If another picture was taken before a reload, that one comes back. */
export const withPicture = (fields: readonly FormField[], url = '') =>
  fields.map((field) => (field.element === 'Photograph' ? { ...field, url } : field))

type Reading = Partial<Record<string, string>>

/** What the photos of each form's present invoice have told, by the fields' `id`s. */
const lastReadings = new WeakMap<Form, Reading>()

function readingOf(form: Form, found: object): Reading {
  const values = found as Partial<Record<string, unknown>>
  const texts = form.cells.value.map(({ field }) => [field.id, textOf(values[field.id])] as const)
  return Object.fromEntries(texts.filter(([, text]) => text !== ''))
}

/**
 * Fills in what was read in a photo. Where nothing was read, the user's own words stay. What the photo of another invoice has
 * filled in does not: that photo was a mistake.
 */
export function takeReading(form: Form, found: object): void {
  const [read, last = {}] = [readingOf(form, found), lastReadings.get(form)]
  const isOther = Object.entries(read).some(([id, text]) => last[id] !== undefined && last[id] !== text)
  for (const cell of form.cells.value) {
    const text = read[cell.field.id]
    if (text !== undefined) cell.enter(text)
    else if (isOther && cell.text === last[cell.field.id]) cell.empty()
  }
  lastReadings.set(form, isOther ? read : { ...last, ...read })
}

// The steps of `saveForm` at the form itself: what a save waits for, what it checks, and what it notes.
import { dropFiles } from '@/engines/media'
import { deepCloneByJSON, isOn } from '@/lib'
import { isRefusal, type FormField } from '@/server'
import { finishTyping, holdMask, refuse } from '@/shell'
import { untouch } from './model/cell'
import { heldFileIds } from './model/files'
import { findFault, type Fault } from './model/submit'
import { dropBlankRows, layoutOf } from './model/tables'
import type { FormInside } from './useForm'

/** Takes the last keystroke, then waits for uploads, requests and the script. Gives false if one of them has failed. */
export async function finishEntries({ uploads, script, work }: FormInside): Promise<boolean> {
  finishTyping()
  for (const failed of uploads.waiting()) {
    await failed.retry()
    if (failed.files.value.length > 0) return false
  }
  const finishing = script.finishWork()
  const mask = work.isBusy() ? holdMask() : undefined
  return finishing.finally(() => mask?.release())
}

export function showFault({ options, keysToDraw, host }: FormInside, { message, cells }: Fault): void {
  refuse(message)
  for (const { field } of cells) options.unfold?.(field)
  keysToDraw.value = cells.flatMap(({ keys }) => keys)
  void host.value?.reveal(cells)
}

/** Makes the page's own checks (`faultOf`). Gives true if there is a fault, which the user then sees. */
export function showOwnFault(form: FormInside): boolean {
  const fault = form.options.faultOf?.(form.fields.value)
  if (!fault) return false
  const { message, field } = typeof fault === 'string' ? { message: fault, field: undefined } : fault
  showFault(form, { message, cells: form.cells.value.filter((cell) => cell.field === field) })
  return true
}

/** The fields that the user has changed, and those to fill that only their choice asks for. */
function ownFields({ fields, versions }: FormInside): FormField[] {
  const changedIds = versions.getChanges().map(({ id }) => id)
  const wasRequired = (id: string) =>
    versions.getLoaded().some((old) => old.id === id && isOn(old.isRequired))
  return fields.value.filter(
    ({ id, status, isRequired }) =>
      changedIds.includes(id) || (isOn(status) && isOn(isRequired) && !wasRequired(id)),
  )
}

/** Waits for unfinished work, then checks the fields. Gives a copy of them, or nothing if the save cannot go on. */
export async function checkedFields(form: FormInside): Promise<FormField[] | undefined> {
  if (!(await finishEntries(form)) || showOwnFault(form)) return undefined
  const { fields, options } = form
  for (const field of fields.value) {
    // A page draws the rows of a hidden table itself.
    if (field.element === 'List' && !isOn(field.isHidden) && layoutOf(field) === 'page') dropBlankRows(field)
  }
  const fault = findFault(options.checksChanges ? ownFields(form) : fields.value, options.missingText)
  if (fault) {
    showFault(form, fault)
    return undefined
  }
  const checked = deepCloneByJSON(fields.value)
  // Some pages send their fields as they are, and the server knows no such key.
  checked.forEach(untouch)
  return checked
}

export function noteSending<Answer>(
  { fields, versions, ownFiles }: FormInside,
  answer: Promise<Answer>,
): Promise<Answer> {
  versions.noteSending()
  answer.catch((error: unknown) => isRefusal(error) && versions.noteRefused())
  // Even if no answer comes, a record on the server may have these files from now on. So nobody may delete them.
  for (const id of heldFileIds(fields.value)) ownFiles.delete(id)
  return answer
}

/** Forgets which fields were changed, and deletes removed files, which the record has needed until now. */
export function finishSave({ fields, versions, ownFiles }: FormInside): void {
  versions.noteSaved()
  const held = heldFileIds(fields.value)
  for (const id of [...ownFiles].filter((own) => !held.includes(own))) {
    ownFiles.delete(id)
    dropFiles([{ id }])
  }
}

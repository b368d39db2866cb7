import type { Arrival, EditLogOwner, FormField } from '@/server'
import { keepPageOpen, refuse } from '@/shell'
import { saveEditLog } from './editLogs/saveEditLog'
import { holdsAll } from './model/mergeFields'
import { checkedFields, finishEntries, finishSave, noteSending } from './saveSteps'
import type { Form, LoadedRecord } from './useForm'

/** What is sent: a copy of the checked fields, and what `getRest` has given. */
export type FormContent<Rest = object> = Rest & { fields: FormField[] }

type OrRefusal<Rest> = Rest | boolean | undefined

interface Sending<Rest> {
  /** Called after the checks. Gives what else is sent, or true for nothing. False ends the save: the user must know why. */
  getRest?: (fields: readonly FormField[]) => OrRefusal<Rest> | Promise<OrRefusal<Rest>>
  /** Sends the request. Gives undefined if it has sent nothing after all. */
  send: (content: FormContent<Rest>, arrival: Arrival) => Promise<unknown>
}

interface FoundRecord {
  id: string
  /** The id of the record, if `id` is that of its flow. */
  recordId?: string
}

/** For a new record. Should the answer to its save be lost, `useAdding` looks whether the save has arrived. */
export interface NewForm<Rest = object> extends Sending<Rest> {
  is: 'new'
  /** Gives the records among which the new one will be. */
  fetchAlike: (content: FormContent<Rest>) => Promise<readonly FoundRecord[]>
  /** Reads a record that may be the new one. It is, if it has all that the user has entered. */
  fetchSaved?: (id: string) => Promise<LoadedRecord | undefined>
}

interface SavedForm<Rest = object> extends Sending<Rest> {
  /** "step" is an approver's pass. If others have just changed the record, the approver has to read it first. */
  is: 'saved' | 'step'
  /** Reads the record as the server has it now, before a save and after a lost answer. Without a record, the save ends. */
  fetchPresent: () => Promise<LoadedRecord | undefined>
  /** Whose edit log gets the changes. Without it, nothing is logged. */
  log?: EditLogOwner
}

/**
 * Saves a form in the one order in which nobody loses files: it waits for unfinished work, merges what others have saved
 * since, checks the fields, calls `getRest` and `send`, deletes removed files, and writes the edit log. Gives what has been
 * saved, or nothing if the user has been told why not, or has left the page. A failed request throws.
 */
export function saveForm<Rest extends object = object>(
  form: Form,
  save: NewForm<Rest> | SavedForm<Rest>,
): Promise<FormContent<Rest> | undefined> {
  const { inside, isOpen } = form
  // Back is held from the tap on. Otherwise a user could agree to drop all entries, and find them sent nevertheless.
  return keepPageOpen(async () => {
    if (save.is !== 'new' && !(await bringUpToDate(form, save))) return undefined
    const fields = await checkedFields(inside)
    const rest = fields && isOpen() && (save.getRest ? await save.getRest(fields) : true)
    if (!rest || !isOpen()) return undefined

    const content = { fields, ...(rest as Rest) }
    const changes = inside.versions.getChanges()
    const answer = await (save.is === 'new' ? sendNew(form, content, save) : sendChanges(form, content, save))
    if (answer === undefined) return undefined
    finishSave(inside)
    if (save.is !== 'new' && save.log && changes.length > 0) await saveEditLog(save.log, changes)
    return content
  })
}

/** Merges what others have saved since. Gives false if the save cannot go on. */
async function bringUpToDate<Rest>(
  { inside, isOpen }: Form,
  { is, fetchPresent }: SavedForm<Rest>,
): Promise<boolean> {
  if (!(await finishEntries(inside))) return false
  const present = await fetchPresent()
  if (!present || !isOpen()) return false
  const isUnread = inside.mergePresent(present) && is === 'step'
  if (isUnread) refuse('内容已有变动，请核对后再次通过')
  return !isUnread
}

function sendNew<Rest>(
  { inside }: Form,
  content: FormContent<Rest>,
  { fetchAlike, fetchSaved, send }: NewForm<Rest>,
) {
  async function isSent({ id, recordId = id }: FoundRecord, { fields }: FormContent): Promise<boolean> {
    const saved = await fetchSaved?.(recordId)
    return saved !== undefined && holdsAll(inside.fieldsOf(saved), fields)
  }
  const write = (sent: FormContent<Rest>, arrival: Arrival) => noteSending(inside, send(sent, arrival))
  return inside.add(content, fetchAlike, write, fetchSaved && isSent)
}

function sendChanges<Rest>(
  { inside }: Form,
  content: FormContent<Rest>,
  { fetchPresent, send }: SavedForm<Rest>,
) {
  async function hasArrived() {
    const present = await fetchPresent()
    return present && inside.versions.hasArrived(inside.fieldsOf(present))
  }
  return noteSending(inside, send(content, { hasArrived }))
}

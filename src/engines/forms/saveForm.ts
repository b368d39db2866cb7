// The one order in which forms are saved, or people would lose files: what they last did has ended, what others have changed
// is taken over, all is checked, sent, and told to the edit log.
import type { Entry, Search } from '@/saving'
import type { Arrival, EditLogOwner, FormField } from '@/server'
import { holdBack, refuse } from '@/shell'
import { saveEditLog } from './editLogs/saveEditLog'
import type { Form, LoadedRecord } from './useForm'

/** What is sent: a copy of the fields, as the form held them when they were checked, and what goes along with them. */
export type FormContent<Rest = object> = Rest & { fields: FormField[] }

type OrRefusal<Rest> = Rest | boolean | undefined

interface Sending<Rest> {
  /** Asked last. Gives what goes along with the fields, or true for nothing; else the user knows why it is not sent. */
  getRest?: (fields: readonly FormField[]) => OrRefusal<Rest> | Promise<OrRefusal<Rest>>
  /** Gives nothing where nothing has been sent. */
  send: (content: FormContent<Rest>, arrival: Arrival) => Promise<unknown>
}

/** It is looked for as `useAdding` does. */
export interface NewForm<Rest = object, Stored extends Entry = Entry>
  extends Sending<Rest>, Search<FormContent<Rest>, Stored> {
  is: 'new'
  /** Reads what may be it, in place of `isSent`: all that was entered has to be there. */
  fetchSaved?: (id: string) => Promise<LoadedRecord | undefined>
}

export interface SavedForm<Rest = object> extends Sending<Rest> {
  /** Of a step, only what its approver has read is sent. */
  is: 'saved' | 'step'
  /** Gives the record as it stands now, also while a lost answer is looked for. Nothing once the user knows what is wrong. */
  fetchPresent: () => Promise<LoadedRecord | undefined>
  /** Asked where no field has changed: whether all else that is sent was there, too, when `fetchPresent` came last. */
  isRestStored?: () => boolean
  /** Whose edit log gets the changes, if anybody's. */
  log?: EditLogOwner
  /** It hears of a save that has changed nothing, too. */
  logsEverySave?: boolean
}

/** Gives what has been saved, and nothing where the user has been told why not, or has left. */
export async function saveForm<Rest extends object = object, Stored extends Entry = Entry>(
  form: Form,
  save: NewForm<Rest, Stored> | SavedForm<Rest>,
): Promise<FormContent<Rest> | undefined> {
  const { inside, isOpen } = form
  // From the tap on, or somebody who has just agreed to drop everything would find it sent.
  const releaseBack = holdBack()
  try {
    if (save.is !== 'new' && !(await bringUpToDate(form, save))) return undefined
    const fields = await inside.checkedFields()
    const rest = fields && isOpen() && (save.getRest ? await save.getRest(fields) : true)
    if (!rest || !isOpen()) return undefined

    const content = { fields, ...(rest as Rest) }
    const changes = inside.getChanges()
    const answer = await (save.is === 'new' ? sendNew(form, content, save) : sendChanges(form, content, save))
    if (answer === undefined) return undefined
    inside.finishSave()
    if (save.is !== 'new' && save.log && (save.logsEverySave || changes.length > 0))
      await saveEditLog(save.log, changes)
    return content
  } finally {
    releaseBack()
  }
}

/** False where the user has to look at it again. */
async function bringUpToDate<Rest>(
  { inside, fields, isOpen }: Form,
  { is, fetchPresent }: SavedForm<Rest>,
): Promise<boolean> {
  if (!(await inside.finishEntries())) return false
  const read = [...fields.value]
  const present = await fetchPresent()
  if (!present || !isOpen()) return false
  const isAgreed = await inside.mergePresent(present)
  const isUnread = is === 'step' && fields.value.some((field, index) => field !== read[index])
  if (isAgreed && !isUnread) return true
  refuse(is === 'step' ? '内容已有变动，请核对后再次通过' : '请核对后再次保存')
  return false
}

function sendNew<Rest, Stored extends Entry>(
  { inside }: Form,
  content: FormContent<Rest>,
  { fetchAlike, fetchSaved, isSent, send }: NewForm<Rest, Stored>,
) {
  async function isSaved({ id }: Stored, { fields }: FormContent): Promise<boolean> {
    const saved = await fetchSaved?.(id)
    return saved !== undefined && inside.isAsSent(saved, fields)
  }
  const write = (sent: FormContent<Rest>, arrival: Arrival) => inside.noteSending(send(sent, arrival))
  return inside.add(content, { fetchAlike, isSent: isSent ?? (fetchSaved && isSaved) }, write)
}

function sendChanges<Rest>(
  { inside }: Form,
  content: FormContent<Rest>,
  { fetchPresent, isRestStored = () => false, send }: SavedForm<Rest>,
) {
  const wasStored = isRestStored()
  async function hasArrived(): Promise<boolean> {
    const present = await fetchPresent()
    return present !== undefined && (inside.isStored(present) ?? (!wasStored && isRestStored()))
  }
  return inside.noteSending(send(content, { hasArrived }))
}

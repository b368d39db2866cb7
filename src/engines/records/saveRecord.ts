import type { FlowForSave } from '@/engines/approval'
import type { Form, LoadedRecord } from '@/engines/forms'
import { isRefusal, type Arrival, type EditLogOwner, type FormField } from '@/server'
import { holdBack, refuse } from '@/shell'
import { saveEditLog } from './saveEditLog'

export interface CheckedContent extends FlowForSave {
  /** A copy, as the form held them when they were checked. */
  fields: FormField[]
  /** Whether its flow is urgent. */
  expedite_status?: 0 | 1
}

interface Alike {
  id: string
  title?: string
}

export interface Save {
  /**
   * Of a saved record: how it stands now, since others may have changed it after it was loaded. Nothing once the user has
   * been told why it can no longer be saved.
   */
  fetchPresent?: () => Promise<LoadedRecord | undefined>
  /** Of a new one: what could be it, once it has arrived. */
  fetchAlike?: (content: CheckedContent, known?: readonly string[]) => Promise<readonly Alike[]>
  /** Reads one of them, where they may be anything that the user has sent. */
  fetchSaved?: (id: string) => Promise<LoadedRecord | undefined>
  /** In place of `fetchPresent`, where the page learns more from it. False if the user has to look at the record again. */
  takeNewer?: () => Promise<boolean>
  /** None for records without a flow. */
  flow?: { flowForSave: () => Promise<Omit<CheckedContent, 'fields'> | false> }
  /** Gives nothing where nothing has been sent. */
  send: (content: CheckedContent, arrival: Arrival) => Promise<unknown>
  /** Whose edit log gets the changes; a new record has none. */
  log?: EditLogOwner
  /** It hears of a save that has changed nothing, too. */
  logsEverySave?: boolean
}

/**
 * The one order in which records are saved, or people would lose files. Gives what has been saved, and nothing where the
 * user has been told why not, or has left.
 */
export function saveRecord(form: Form, save: Save): Promise<CheckedContent | undefined> {
  // From the tap on, or somebody who has just agreed to drop everything would find it sent.
  const releaseBack = holdBack()
  return settleAndSend(form, save).finally(releaseBack)
}

async function takeOthersChanges(
  form: Form,
  fetchPresent: NonNullable<Save['fetchPresent']>,
): Promise<boolean> {
  const present = await fetchPresent()
  if (!present || !form.isOpen()) return false
  const isAgreed = await form.takeNewer(present)
  if (!isAgreed) refuse('请核对后再次保存')
  return isAgreed
}

/** Nothing where no field was changed: then `send` may know what else tells. */
async function hasArrived(form: Form, fetchPresent: Save['fetchPresent']): Promise<boolean | undefined> {
  const present = await fetchPresent?.()
  return present !== undefined && form.hasArrived(present)
}

/** One of another application is refused. */
const orRefused = (saved: Promise<LoadedRecord | undefined>): Promise<LoadedRecord | undefined> =>
  saved.catch((error: unknown) => {
    if (!isRefusal(error)) throw error
    return undefined
  })

async function settleAndSend(
  form: Form,
  { fetchPresent, fetchAlike, fetchSaved, flow, send, log, logsEverySave, ...own }: Save,
) {
  const takeNewer = own.takeNewer ?? (fetchPresent && (() => takeOthersChanges(form, fetchPresent)))
  if (takeNewer && !((await form.settle()) && (await takeNewer()))) return undefined
  const fields = await form.checkedFields()
  const sentFlow = fields && (flow ? await flow.flowForSave() : {})
  if (!sentFlow) return undefined
  if (!form.isOpen()) return undefined
  const content = { fields, ...sentFlow }
  const changes = form.getChanges()
  function write(checked: CheckedContent, arrival: Arrival): Promise<unknown> {
    const answer = send(checked, arrival)
    form.noteSending(answer)
    return answer
  }
  async function isSent({ id }: Alike, { fields: sent }: CheckedContent): Promise<boolean> {
    const saved = fetchSaved && (await orRefused(fetchSaved(id)))
    return fetchSaved === undefined || (saved !== undefined && form.isAsSent(saved, sent))
  }
  const answer =
    fetchAlike && !fetchPresent
      ? await form.add(content, { fetchAlike, isSent }, write)
      : await write(content, { hasArrived: () => hasArrived(form, fetchPresent) })
  if (answer === undefined) return undefined
  form.noteSaved()
  if (log && (logsEverySave || changes.length > 0)) await saveEditLog(log, changes)
  return content
}

import type { FlowForSave } from '@/engines/approval'
import { saveEditLog, type Form } from '@/engines/forms'
import type { EditLogOwner, FormField } from '@/server'
import { holdBack } from '@/shell'

export interface CheckedContent extends FlowForSave {
  /** A copy, as the form held them when they were checked. */
  fields: FormField[]
}

export interface Save {
  /** Brings in what others have made of the record since it was loaded. False where the user has to look at it again. */
  takeNewer?: () => Promise<boolean>
  /** None for records without a flow. */
  flow?: { flowForSave: () => Promise<FlowForSave | false> }
  send: (content: CheckedContent) => Promise<unknown>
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

async function settleAndSend(form: Form, { takeNewer, flow, send, log, logsEverySave }: Save) {
  if (takeNewer && !((await form.settle()) && (await takeNewer()))) return undefined
  const fields = await form.checkedFields()
  const sentFlow = fields && (flow ? await flow.flowForSave() : {})
  if (!sentFlow || !form.isOpen()) return undefined
  const [content, changes] = [{ fields, ...sentFlow }, form.getChanges()]
  await send(content)
  form.noteSaved()
  if (log && (logsEverySave || changes.length > 0)) await saveEditLog(log, changes)
  return content
}

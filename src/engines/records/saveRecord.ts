import type { FlowForSave } from '@/engines/approval'
import { saveEditLog, type Form } from '@/engines/forms'
import type { EditLogOwner, FormField } from '@/server'

export interface CheckedContent extends FlowForSave {
  /** A copy, as the form held them when they were checked. */
  fields: FormField[]
}

interface Save {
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
export async function saveRecord(
  form: Form,
  { flow, send, log, logsEverySave }: Save,
): Promise<CheckedContent | undefined> {
  const fields = await form.checkedFields()
  const sentFlow = fields && (flow ? await flow.flowForSave() : {})
  if (!sentFlow || !form.isOpen()) return undefined
  const [content, changes] = [{ fields, ...sentFlow }, form.getChanges()]
  await send(content)
  form.noteSaved()
  if (log && (logsEverySave || changes.length > 0)) await saveEditLog(log, changes)
  return content
}

import type { Form, LoadedRecord } from '@/engines/forms'
import { formRecordApi, reportUnhandled, type EditLogOwner, type FieldChange } from '@/server'

/** For after a change has been saved. A failure is shown and stops nothing, since the change stands. */
export async function saveEditLog(owner: EditLogOwner, content: FieldChange[]): Promise<void> {
  await formRecordApi.api_saveFormEditLogs({ ...owner, content }).catch(reportUnhandled)
}

/** What a save has stored without an answer. Whoever reads that it may have arrived often leaves it at that. */
export async function logArrived(form: Form, present: LoadedRecord, owner: EditLogOwner): Promise<void> {
  const changes = form.takeArrived(present)
  if (changes.length > 0) await saveEditLog(owner, changes)
}

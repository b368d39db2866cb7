import { formRecordApi, reportUnhandled, type EditLogOwner, type FieldChange } from '@/server'

/** For after a change has been saved. A failure is shown and stops nothing, since the change stands. */
export async function saveEditLog(owner: EditLogOwner, content: FieldChange[]): Promise<void> {
  await formRecordApi.api_saveFormEditLogs({ ...owner, content }).catch(reportUnhandled)
}

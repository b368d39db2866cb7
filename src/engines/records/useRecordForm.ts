import { ref } from 'vue'
import { fetchOwnFlows, useFlowPreview } from '@/engines/approval'
import { useForm, type Form } from '@/engines/forms'
import type { RecordRules, RecordSource, RecordToSave } from './recordSource'
import { saveRecord, type Save } from './saveRecord'

const BUILT_IN: RecordRules = { asksForStarter: true, missingText: ({ title }) => `${title}不能为空!` }

/** What both courses of a record share: its form, the flow that follows it, and their save. */
export function useRecordForm(
  { ca_id, app_id }: { ca_id: string; app_id?: string },
  { isBuiltIn, useRules, fetchRecord, save, logsEverySave }: RecordSource,
) {
  const preview = useFlowPreview({ followsProject: isBuiltIn })
  const own: RecordRules = { ...(isBuiltIn && BUILT_IN), ...useRules?.(() => form) }
  const form: Form = useForm({ ca_id, app_id, refeFlowFun: preview.refeFlow, ...own })
  const isurgent = ref(false)

  async function flowForSave() {
    const flow = await preview.flowForSave()
    return flow && (await own.mayBeSent?.()) !== false && flow
  }

  /** Gives what has been saved, if it has. A new record has no id, no `log` and no `fetchPresent`. */
  const saveAs = (
    owner: Pick<RecordToSave, 'company_id' | 'uid' | 'ca_id' | 'id'>,
    edit?: Pick<Save, 'log' | 'fetchPresent'>,
  ) =>
    saveRecord(form, {
      flow: { flowForSave },
      fetchAlike: () => fetchOwnFlows(owner),
      fetchSaved: (id) => fetchRecord({ ...owner, id }),
      send: (content, arrival) =>
        save({ ...owner, ...content, expedite_status: isurgent.value ? 1 : 0 }, arrival),
      logsEverySave,
      ...edit,
    })

  return { form, preview, isurgent, saveAs }
}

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
    if (!flow || (await own.mayBeSent?.()) === false) return false
    return { ...flow, expedite_status: isurgent.value ? 1 : 0 } as const
  }

  /** Gives what has been saved, if it has. A new record has no id, no `log` and no `fetchPresent`. */
  const saveAs = (
    owner: Pick<RecordToSave, 'company_id' | 'uid' | 'ca_id' | 'id'>,
    edit?: Pick<Save, 'log' | 'fetchPresent'>,
  ) =>
    saveRecord(form, {
      flow: { flowForSave },
      fetchAlike: (_, known) => fetchOwnFlows(owner, known),
      fetchSaved: (id) => fetchRecord({ ...owner, id }),
      send: (content, arrival) => save({ ...owner, expedite_status: 0, ...content }, arrival),
      logsEverySave,
      ...edit,
    })

  return { form, preview, isurgent, saveAs }
}

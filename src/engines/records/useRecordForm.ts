import { ref } from 'vue'
import { useFlowPreview } from '@/engines/approval'
import { useForm, type Form, type FormOptions } from '@/engines/forms'
import type { RecordSource, RecordToSave } from './recordSource'
import { saveRecord, type Save } from './saveRecord'

const BUILT_IN: FormOptions = { asksForStarter: true, missingText: ({ title }) => `${title}不能为空!` }

/** What both courses of a record share: its form, the flow that follows it, and their save. */
export function useRecordForm(
  { ca_id, app_id }: { ca_id: string; app_id?: string },
  { isBuiltIn, useRules, save, logsEverySave }: RecordSource,
) {
  const preview = useFlowPreview({ followsProject: isBuiltIn })
  const own = { ...(isBuiltIn && BUILT_IN), ...useRules?.(() => form) }
  const form: Form = useForm({ ca_id, app_id, refeFlowFun: preview.refeFlow, ...own })
  const isurgent = ref(false)

  /** Gives what has been saved, if it has. A new record has no id and nothing of an `edit`. */
  const saveAs = (
    owner: Pick<RecordToSave, 'company_id' | 'uid' | 'ca_id' | 'id'>,
    edit?: Pick<Save, 'log' | 'fetchPresent'>,
  ) =>
    saveRecord(form, {
      flow: preview,
      send: (content) => save({ ...owner, ...content, expedite_status: isurgent.value ? 1 : 0 }),
      logsEverySave,
      ...edit,
    })

  return { form, preview, isurgent, saveAs }
}

import { ref } from 'vue'
import { useFlowPreview } from '@/engines/approval'
import { useForm, type Form } from '@/engines/forms'
import type { Arrival, Caller } from '@/server'
import type { RecordRules, RecordSource, RecordToSave } from './recordSource'

const BUILT_IN: RecordRules = { asksForStarter: true, missingText: ({ title }) => `${title}不能为空!` }

/** What a new record and a saved one have in common: the form, the preview of the flow, and the save. */
export function useRecordForm(
  { ca_id, app_id }: { ca_id: string; app_id?: string },
  { isBuiltIn, sendsEveryFlow, useRules, save }: RecordSource,
) {
  const preview = useFlowPreview({ followsProject: isBuiltIn, alwaysSent: sendsEveryFlow })
  const own: RecordRules = { ...(isBuiltIn && BUILT_IN), ...useRules?.(() => form) }
  const form: Form = useForm({ ca_id, app_id, refeFlowFun: preview.refeFlow, ...own })
  const isurgent = ref(false)

  /** How the record is sent. A new record has no `id`. */
  const sendingFor = (owner: Pick<RecordToSave, 'company_id' | 'uid' | 'ca_id' | 'id'>) => ({
    async getRest() {
      const flow = await preview.flowForSave()
      if (!flow || !form.isOpen() || (await own.mayBeSent?.()) === false) return undefined
      return { ...flow, expedite_status: isurgent.value ? 1 : 0 } as const
    },
    send: (content: Omit<RecordToSave, keyof Caller | 'ca_id'>, arrival: Arrival) =>
      save({ ...owner, ...content }, arrival),
  })

  return { form, preview, isurgent, sendingFor }
}

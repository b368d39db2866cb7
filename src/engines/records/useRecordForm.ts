import { ref } from 'vue'
import { useFlowPreview } from '@/engines/approval'
import { useForm, type CheckedContent, type Form } from '@/engines/forms'
import type { Arrival } from '@/server'
import type { RecordRules, RecordSource, RecordToSave } from './recordSource'

const BUILT_IN: RecordRules = { asksForStarter: true, missingText: ({ title }) => `${title}不能为空!` }

/** What both courses of a record share: its form, the flow that follows it, and their save. */
export function useRecordForm(
  { ca_id, app_id }: { ca_id: string; app_id?: string },
  { isBuiltIn, useRules, save }: RecordSource,
) {
  const preview = useFlowPreview({ followsProject: isBuiltIn })
  const own: RecordRules = { ...(isBuiltIn && BUILT_IN), ...useRules?.(() => form) }
  const form: Form = useForm({ ca_id, app_id, refeFlowFun: preview.refeFlow, ...own })
  const isurgent = ref(false)

  /** How a record of theirs is sent. One that is new has no `id`. */
  const sendingFor = (owner: Pick<RecordToSave, 'company_id' | 'uid' | 'ca_id' | 'id'>) => ({
    flow: preview,
    readRest: () => ({ expedite_status: isurgent.value ? 1 : 0 }) as const,
    mayBeSent: own.mayBeSent,
    send: (content: CheckedContent & Pick<RecordToSave, 'expedite_status'>, arrival: Arrival) =>
      save({ ...owner, ...content }, arrival),
  })

  return { form, preview, isurgent, sendingFor }
}

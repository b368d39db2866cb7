import type { FlowPreview } from '@/engines/approval'
import type { Form } from '@/engines/forms'

/** Settles and checks the form, and gives it with the flow for its values. Nothing when the user has been told why not, or has left. */
export async function contentToSave(form: Form, preview: FlowPreview) {
  const table_field = await form.transformSubmitData()
  const flow = table_field && (await preview.flowForSave())
  if (!flow || !form.isOpen()) return undefined
  return { table_field, flow: preview.isAsSubmitted() ? undefined : flow }
}

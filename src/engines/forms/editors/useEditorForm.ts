import type { FormOptions } from '../formTypes'
import { useForm, type ParentForm } from '../useForm'
import type { ScriptPlace } from '../useFormScript'

/** The form of a row editor. It works for its parent's application, and tells the parent's page nothing. */
export function useEditorForm(parent: ParentForm, place: ScriptPlace, options: FormOptions = {}) {
  const { app_id, companyId } = parent.options
  const aggregate = JSON.stringify(parent.cells.value.map(({ field }) => field))
  return useForm({ app_id, companyId, ...options }, { parent, place: { ...place, aggregate } })
}

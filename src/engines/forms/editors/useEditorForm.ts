import { toRaw } from 'vue'
import type { FormOptions } from '../formTypes'
import { useForm, type ParentForm } from '../useForm'
import type { ScriptPlace } from '../useFormScript'

/** The form of a row editor. It belongs to the parent form's application, but calls no function of the parent's options. */
export function useEditorForm(parent: ParentForm, place: ScriptPlace, options: FormOptions = {}) {
  const { app_id, companyId } = parent.options
  // Asked at each run of the script. By then, the user may have added a card and gone on to the next one.
  const aggregate = () => JSON.stringify(parent.cells.value.map(({ field }) => toRaw(field)))
  return useForm({ app_id, companyId, ...options }, parent, { ...place, aggregate })
}

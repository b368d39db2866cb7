import { companyApplicationApi, isRefusal, reportUnhandled, type FormField } from '@/server'
import { currentProject, useMineStore } from '@/store'
import { Cell } from './model/cell'

type Tell = (field: FormField, id: string, value: string | number) => unknown

/** Asks for the value of a new form's field, and tells it if the field has taken it. Gives whether that went well. */
function sourceOf(field: FormField, formId: string, tell: Tell): () => Promise<boolean> {
  const query = { ...useMineStore().caller, formId, project_sn: currentProject().sn }
  const atStart = field.value
  let isRefused = false

  async function fill(): Promise<void> {
    const source = (await companyApplicationApi.api_systemSource_source(query)).data?.source
    // What the user or the script has put there meanwhile is newer.
    if (!source || new Cell(field).isTouched || field.value !== atStart) return
    Object.assign(field, { value: source })
    await tell(field, formId, source)
  }

  return async () => {
    // It would be refused before each save.
    if (isRefused) return true
    try {
      await fill()
      return true
    } catch (error) {
      reportUnhandled(error)
      isRefused = isRefusal(error)
      return false
    }
  }
}

/** One for each field that has a system source and no value that was given for it. */
export function systemSources(
  fields: readonly FormField[],
  isGiven: (field: FormField) => boolean,
  tell: Tell,
) {
  if (!useMineStore().isUserLoaded) return []
  return fields.flatMap((field) => {
    const { element, fromId: id } = field
    if (!id || isGiven(field) || (element !== 'Textbox' && element !== 'Bringback')) return []
    return sourceOf(field, id, tell)
  })
}

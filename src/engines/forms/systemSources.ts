import { companyApplicationApi, isRefusal, reportUnhandled, type FormField } from '@/server'
import { currentProject, useMineStore } from '@/store'
import { Cell } from './model/cell'

type Tell = (field: FormField, id: string, value: string | number) => unknown

/** Gives a request that fills in a field's first value, and then calls `tell`. The request gives false if it has failed. */
function sourceOf(field: FormField, formId: string, tell: Tell): () => Promise<boolean> {
  const atStart = field.value
  let isRefused = false

  async function fill(): Promise<void> {
    const query = { ...useMineStore().caller, formId, project_sn: currentProject().sn }
    const source = (await companyApplicationApi.api_systemSource_source(query)).data?.source
    // What the user or the script has entered meanwhile is newer.
    if (!source || new Cell(field).isTouched || field.value !== atStart) return
    Object.assign(field, { value: source })
    await tell(field, formId, source)
  }

  return async () => {
    // The form repeats a failed request before each save, and the server would refuse this one each time.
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

/** One request for each field that has a system source and was given no value. */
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

import { companyApplicationApi, type FormField } from '@/server'
import { currentProject, useMineStore } from '@/store'
import { Cell } from './model/cell'

/** Asks for the value of a new form's field, and tells it if the field has taken it. */
async function fillFromSource(field: FormField, formId: string): Promise<unknown> {
  const project_sn = currentProject().sn
  const atStart = field.value
  const query = { ...useMineStore().caller, formId, project_sn }
  const source = (await companyApplicationApi.api_systemSource_source(query)).data?.source
  // What the user or the script has put there meanwhile is newer.
  if (!source || new Cell(field).isTouched || field.value !== atStart) return undefined
  Object.assign(field, { value: source })
  return source
}

/** One request for each field that has a system source and no value that was given for it. */
export function askSystemSources(fields: readonly FormField[], isGiven: (field: FormField) => boolean) {
  if (!useMineStore().isUserLoaded) return []
  return fields.flatMap((field) => {
    const { element, fromId: id } = field
    if (!id || isGiven(field) || (element !== 'Textbox' && element !== 'Bringback')) return []
    return fillFromSource(field, id).then((value) => ({ field, id, value }))
  })
}

// A new record, from its application's definition to the fresh form after a save. `NewRecord` draws it.
import { computed, markRaw, ref, watch } from 'vue'
import { askOwnFlows } from '@/engines/approval'
import { saveForm } from '@/engines/forms'
import { useSubmit } from '@/saving'
import type { ApplicationDefinition, FormField, ListRow } from '@/server'
import { onSuspend, useOwnPage } from '@/shell'
import { currentProject, useCaller } from '@/store'
import { useLoad } from '@/widgets'
import type { ListRequests, RecordSource } from './recordSource'
import { useRecordForm } from './useRecordForm'
import type { Records } from './useRecordList'

interface NewRecordOptions extends RecordSource {
  /** What a record starts with, by `field_sign`. */
  given?: (fields: readonly FormField[]) => ListRow | undefined
  /** The list in the other tab, which shows the record once it has been saved. */
  list: Pick<Records, 'isShown' | 'showSaved'>
  /** Runs after the success toast. By default, the list then shows the saved record. */
  onSaved?: (fields: readonly FormField[]) => unknown
}

export type ApplicationSource = Omit<NewRecordOptions, 'list'> & ListRequests

export function useNewRecord(
  application: { ca_id: string; app_id?: string },
  { given, list, onSaved = list.showSaved, ...source }: NewRecordOptions,
) {
  const { isOpen, takeKept, untilToastIsRead } = useOwnPage()
  const caller = useCaller()

  const { form, preview, isurgent, sendingFor } = useRecordForm(application, source)
  const savedCount = ref(0)
  let fetchAlike: ReturnType<typeof askOwnFlows>
  isurgent.value = takeKept('isurgent') === true
  onSuspend(() => (isurgent.value ? { isurgent: true } : undefined))

  /** Those of the definition, as far as the server names them there. */
  function idsOf({
    company_id = caller.company_id,
    uid = caller.uid,
    ca_id = application.ca_id,
  }: ApplicationDefinition) {
    return { company_id, uid, ca_id }
  }

  function startAfresh(loaded: ApplicationDefinition): void {
    if (!isOpen()) return
    form.start(loaded, given?.(loaded.table_field), { isInSight: !list.isShown.value })
    const { app_type } = loaded
    const project_sn = currentProject().sn
    preview.start({ ...idsOf(loaded), app_type, project_sn, flow_condition: form.conditions.value })
    fetchAlike = askOwnFlows(idsOf(loaded))
  }

  const load = useLoad(async () => {
    const loaded = await source.fetchDefinition({ ...caller, ca_id: application.ca_id })
    startAfresh(loaded)
    return loaded
  })

  const { busy, submit: tijiao } = useSubmit(async () => {
    const loaded = load.data.value
    if (!loaded) return
    const owner = idsOf(loaded)
    const saved = await saveForm(form, {
      is: 'new',
      ...sendingFor(owner),
      fetchAlike,
      fetchSaved: (id) => source.fetchRecord({ ...owner, id }),
    })
    if (!saved) return
    await untilToastIsRead()
    onSaved(saved.fields)
    startAfresh(loaded)
    savedCount.value++
  })

  watch(list.isShown, (isListShown) => isListShown || form.askSources())

  return markRaw({
    load,
    formExplain: computed(() => load.data.value?.application?.app_detail),
    form,
    preview,
    isurgent,
    busy,
    tijiao,
    /** Changes with each save, so that the next new record begins at the top of the form. */
    savedCount,
  })
}

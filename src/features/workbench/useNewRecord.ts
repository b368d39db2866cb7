import { ref } from 'vue'
import { useFlowPreview } from '@/engines/approval'
import { useForm } from '@/engines/forms'
import { contentToSave } from '@/engines/records'
import { delay } from '@/lib'
import { companyApplicationApi, type ApplicationDefinition } from '@/server'
import { LEAVE_DELAY, useOwnPage, usePage } from '@/shell'
import { currentProject, useMineStore } from '@/store'
import { useLoad, useSubmit } from '@/widgets'
import { supplyPrefill } from './supplyPrefill'

/** The form of an application's page. `onSaved` runs once it stands ready for the next record. */
export function useNewRecord(onSaved: () => void) {
  const { query, back } = usePage('pages/workbench/indexForm')
  const { ca_id, app_id, storageData } = query
  const { isOpen } = useOwnPage()
  const { caller } = useMineStore()

  const preview = useFlowPreview()
  const form = useForm({ ca_id, app_id, refeFlowFun: preview.refeFlow })
  const isurgent = ref(false)

  const idsOf = ({ company_id, uid, ca_id }: ApplicationDefinition) => ({ company_id, uid, ca_id })

  function startAfresh(loaded: ApplicationDefinition): void {
    if (!isOpen()) return
    form.start(loaded, storageData && supplyPrefill(loaded.table_field, storageData))
    const { app_type } = loaded
    preview.start({
      ...idsOf(loaded),
      app_type,
      project_sn: currentProject().sn,
      flow_condition: form.conditions.value,
    })
  }

  const {
    state,
    data: definition,
    reload,
  } = useLoad(async () => {
    const { data } = await companyApplicationApi.api_companyApplication_getApp({ ...caller, ca_id })
    startAfresh(data)
    return data
  })

  const { busy, submit: tijiao } = useSubmit(async () => {
    const [loaded, content] = [definition.value, await contentToSave(form, preview)]
    if (!loaded || !content) return
    const [expedite_status, supply_id] = [isurgent.value ? 1 : 0, storageData?.from?.id] as const
    await companyApplicationApi.api_companyApplication_save({
      ...idsOf(loaded),
      ...content,
      expedite_status,
      supply_id,
    })
    form.deleteRemovedFiles()
    await delay(LEAVE_DELAY)
    // The delivery's own page closes too.
    if (storageData) back(2)
    else {
      startAfresh(loaded)
      onSaved()
    }
  })

  return { state, reload, definition, form, preview, isurgent, busy, tijiao }
}

// The record of the details page. The page loads it, unless a built-in application's own part does.
import { inject, ref, shallowRef } from 'vue'
import { BUILT_IN_DETAILS, loadBuiltInDetail } from '@/engines/applications'
import { useFlowPreview } from '@/engines/approval'
import { saveEditLog, useForm } from '@/engines/forms'
import { contentToSave } from '@/engines/records'
import { isOn } from '@/lib'
import { companyApplicationApi, recordRequests, type BusinessRecord, type RecordView } from '@/server'
import { useOwnPage, usePage } from '@/shell'
import { useMineStore } from '@/store'
import { useLoad } from '@/widgets'

export function useSavedRecord() {
  const { query, message } = usePage('pages/workbench/details')
  const { ca_id, id, app_id } = query
  const isEdit = query.type === 'edit' && !query.recycleId
  const { isOpen } = useOwnPage()
  const { caller } = useMineStore()
  const details = inject(BUILT_IN_DETAILS, {})

  const preview = useFlowPreview()
  const form = useForm({ ca_id, app_id, refeFlowFun: preview.refeFlow })
  const view = shallowRef<RecordView>()
  const kwCustomData = shallowRef<BusinessRecord>()
  const isurgent = ref(false)

  const owner = () => ({
    ...caller,
    company_id: view.value?.data.main.company_id ?? caller.company_id,
    ca_id,
  })

  async function loadRecord(): Promise<void> {
    const { data } = await recordRequests.fetchRecord({ uid: caller.uid, ca_id, id })
    if (!isOpen()) return
    view.value = data
    isurgent.value = isOn(data.config.expedite_status)
    form.load(data, !isEdit)
    if (query.infoReadChange) message?.infoReadChange?.()
    if (!isEdit) return
    const subject = { ...owner(), app_type: data.config.app_type, project_sn: data.data.main.project_sn }
    preview.start({ ...subject, flow_condition: form.conditions.value }, data.flow ?? [])
  }

  function onKwCustomRepairData({ data }: { data: BusinessRecord }): void {
    kwCustomData.value ??= data
    isurgent.value = isOn(kwCustomData.value.config?.expedite_status)
  }

  const {
    state,
    data: detail,
    reload,
  } = useLoad(async () => {
    const builtIn = await loadBuiltInDetail(details, { ...query, onKwCustomRepairData })
    if (!builtIn) await loadRecord()
    return builtIn
  })

  /** Tells whether the record has been saved. */
  async function tijiaoEdit(): Promise<boolean> {
    const content = await contentToSave(form, preview)
    if (!content) return false
    const changes = form.getChanges()
    await companyApplicationApi.api_companyApplication_save({
      ...owner(),
      id,
      ...content,
      expedite_status: isurgent.value ? 1 : 0,
    })
    form.deleteRemovedFiles()
    await saveEditLog({ data_id: id, ca_id, app_id }, changes)
    return true
  }

  return { isEdit, state, reload, detail, view, kwCustomData, form, preview, isurgent, tijiaoEdit }
}

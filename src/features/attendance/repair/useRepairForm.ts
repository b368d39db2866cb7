// The form of a card, which replaces a missing or wrong punch. The card may be new or saved. `RepairForm` draws the form.
import { computed, markRaw, reactive } from 'vue'
import { useFlowPreview } from '@/engines/approval'
import { dropFiles, storeFile, useUploads } from '@/engines/media'
import { timeOf } from '@/lib'
import { fetchAllRows, useAdding, useSubmit, useUnsaved } from '@/saving'
import { companyApplicationApi, repairRequests, SEND_AGAIN } from '@/server'
import type { RepairApplication, StoredFile } from '@/server'
import { refuse, useOwnPage } from '@/shell'
import { isSure, tell, useCaller, useMineStore } from '@/store'
import { useLoad } from '@/widgets'
import type { RepairQuery } from '../pageTypes'
import { useRepairDay } from './useRepairDay'

/** The user's cards for the same day. */
function fetchAlike({ bukashijian }: RepairApplication) {
  const day = bukashijian.slice(0, 10)
  const range: [number, number] = [timeOf(day), timeOf(`${day} 23:59:59`)]
  return fetchAllRows((page) => repairRequests.fetchList({ page, page_size: 10, bukashijian: range }))
}

const without = (files: readonly StoredFile[], others: readonly StoredFile[]) =>
  files.filter(({ id }) => !others.some((other) => other.id === id))

export function useRepairForm(
  { ca_id, date = '', isEdit, editData, flow }: RepairQuery,
  onSaved: () => unknown,
) {
  const { isOpen } = useOwnPage()
  const caller = useCaller()
  const { user } = useMineStore().user_info
  const edited = isEdit ? (editData as RepairApplication) : undefined
  const firstTime = date || (edited?.bukashijian ?? '')

  const preview = useFlowPreview()
  /** The punch that the card is for, if more than its time is known. */
  let punch = edited && { number: edited.number, type: edited.from_type }
  const day = useRepairDay(({ number, type, time }) =>
    punch ? number === punch.number && type === punch.type : time === firstTime.slice(11),
  )
  const oldPictures = edited?.tupian ?? []
  const draft = reactive({ bukaliyou: edited?.bukaliyou ?? '', tupian: [...oldPictures] })

  if (firstTime) day.change(firstTime)
  const { noteSaved } = useUnsaved(
    () => {
      // If the user has only cleared the time, nothing would be lost.
      const time = day.bukashijian.value || firstTime
      return { ...draft, time, chosen: time === firstTime ? undefined : day.checked.value }
    },
    {
      restore({ time, chosen, ...kept }) {
        Object.assign(draft, kept)
        punch = chosen ?? punch
        if (time) day.change(time)
      },
    },
  )

  const { add } = useAdding()
  const store = (card: RepairApplication) =>
    edited ? repairRequests.apply(card, SEND_AGAIN) : add(card, fetchAlike, repairRequests.apply)

  const load = useLoad(async () => {
    const { data } = await companyApplicationApi.api_companyApplication_getApp({ ...caller, ca_id })
    if (isOpen()) startFlow(data)
    return data
  })

  function startFlow({ app_type, condition_field }: NonNullable<typeof load.data.value>): void {
    const flow_condition = condition_field?.includes('origin_dept') ? { origin_dept: caller.uid } : {}
    preview.start({ ...caller, ca_id, app_type, flow_condition }, edited && (flow ?? []))
  }

  const {
    upload: addPictures,
    whenUploaded,
    failed,
    runningCount,
    awaitedCount,
  } = useUploads(async (file, signal) => {
    const picture = await storeFile(file, { folder: 'opinion', no_company: 1, signal })
    draft.tupian.push(picture)
  })

  async function removePicture(picture: StoredFile): Promise<void> {
    if (!(await isSure('确定要删除该图片吗？', { title: '警告' }))) return
    draft.tupian = without(draft.tupian, [picture])
    // Until the next save, the saved card still shows its old pictures.
    dropFiles(without([picture], oldPictures))
  }

  function startAfresh(): void {
    Object.assign(draft, { bukaliyou: '', tupian: [] })
    day.clear()
    if (load.data.value) startFlow(load.data.value)
  }

  const { busy, submit: tijiao } = useSubmit(async () => {
    await day.whenLoaded()
    const { repair, shift } = day.shiftData.value ?? {}
    const entry = day.checked.value
    if (!repair || !entry) return
    if (!edited && !repair.sur_num) return refuse('本月可用补卡申请次数已用完')
    if (repair.supply_types.split(',')[entry.r_type - 1] !== '1') {
      const content = `当前管理员配置不支持【${entry.text.slice(-2)}】补卡，请联系管理员`
      return tell(content, { confirmText: '我知道了' })
    }
    const time = day.bukashijian.value.slice(11)
    // The picker proposes the present time. Whoever has only turned to the day would get wrong hours.
    const question = `补卡时间${time}与${entry.text.slice(0, -2).trim()}不同，会影响工时，确定提交吗？`
    if (time !== entry.time && !(await isSure(question))) return
    if (!(await whenUploaded())) return
    const sentFlow = await preview.flowForSave()
    if (!sentFlow || !isOpen()) return
    const answer = await store({
      bukashijian: day.bukashijian.value,
      ...draft,
      ca_id,
      section_time: entry.time,
      repair_type: entry.r_type,
      from_type: entry.type,
      number: entry.number,
      shenqingrenid: user.id,
      shenqingren: user.username,
      shift: shift ?? '',
      id: edited?.id,
      ...sentFlow,
    })
    if (!answer) return
    dropFiles(without(oldPictures, draft.tupian))
    if (!edited) startAfresh()
    noteSaved()
    await onSaved()
  })

  return markRaw({
    load,
    formExplain: computed(() => load.data.value?.application?.app_detail ?? ''),
    preview,
    day,
    draft,
    addPictures,
    removePicture,
    failed,
    runningCount,
    awaitedCount,
    canSubmit: computed(() => !busy.value && day.shiftData.value?.repair !== undefined),
    tijiao,
  })
}

export type RepairForm = ReturnType<typeof useRepairForm>

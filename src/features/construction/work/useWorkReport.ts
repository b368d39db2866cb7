// A report on a work, from what is entered to its entry in the work's history.
import { reactive } from 'vue'
import { saveForm, useForm, type FormContent } from '@/engines/forms'
import { storeFile, useUploads } from '@/engines/media'
import { amountKey, dateText, deepCloneByJSON, isSameData } from '@/lib'
import { useUnsaved } from '@/saving'
import { progressStoreApi, projectApi, reportUnhandled, type FormField, type SubItem } from '@/server'
import { inBackground, onShow, refuse, showToast } from '@/shell'
import { useCaller } from '@/store'
import { fetchWorks } from '../parts/requests'
import { reportChanges, reportFile, saysNothing } from './reportChanges'
import { usePartChoice } from './usePartChoice'
import { reportFault, reportFields, valuesOf } from './workForm'

const today = () => dateText(Date.now())

/** The server writes the amount with decimals, which would look like a change, and may write no progress before a report. */
const withPlainValues = (work: SubItem): SubItem => ({
  ...work,
  acreage: amountKey(work.acreage),
  progress_rate: work.progress_rate || 0,
})

function isReversed(fields: readonly FormField[]): boolean {
  const { plan_start_time: start, plan_finish_time: finish } = valuesOf(fields)
  return start !== '' && finish !== '' && start > finish
}

/** `info` belongs to the page's query, and is updated here, so that a reload brings the page back with the newest data. */
export function useWorkReport(info: SubItem) {
  const { project_sn, area_id, id } = Object.assign(info, withPlainValues(info))
  const { company_id: folder } = useCaller()
  const draft = reactive({ images: [...(info.images ?? [])] })
  const choice = usePartChoice(project_sn, id)
  /** Where the last report went, if it has changed the work. The work then tells whether it has arrived. */
  let triedParts: string[] | undefined

  const firstDay = today()
  const form = useForm({ formjsFun: checkPlan, faultOf: reportFault })
  form.start({ table_field: reportFields(info, firstDay) }, { ...info, reporting_time: firstDay })
  const { prepareSave } = useUnsaved(() => draft)

  const uploads = useUploads(async (file, signal) => {
    const stored = await storeFile(file, { folder, signal })
    draft.images.push(reportFile(stored, file))
  })

  async function fetchWork() {
    const works = await fetchWorks(project_sn, area_id)
    return works.map(withPlainValues).find((work) => work.id === id)
  }

  /** Reads the work again. Merges the photos at once, and gives the fields, which `saveForm` merges. */
  async function fetchPresent() {
    const isWanted = await prepareSave(async () => {
      const work = await fetchWork()
      // If the work has been deleted, the server will refuse the report, and say so.
      if (work) Object.assign(info, work)
      return { images: info.images ?? [] }
    })
    const config = { table_field: reportFields(info, today()) }
    return isWanted ? { config, data: { main: { ...info, reporting_time: firstDay } } } : undefined
  }

  /** A report that was left open overnight counts for the day of its save, unless the user has picked one. */
  function moveDateToToday(): void {
    const date = form.cells.value.find(({ field }) => field.field_sign === 'reporting_time')
    if (!date) return
    Object.assign(date.field, { end: today() })
    if (!date.field.isTouched) date.compute(today())
  }

  function checkPlan(field: FormField): void {
    if (!field.field_sign.startsWith('plan_') || !isReversed(form.fields.value)) return
    refuse('【计划开始时间】不能大于【计划完成时间】')
    Object.assign(field, { value: '' })
  }

  async function send({ fields }: FormContent): Promise<unknown> {
    const images = deepCloneByJSON(draft.images)
    const use_other = choice.partsOr(area_id)
    const changes = reportChanges(info, fields, images)
    const isChanged = !saysNothing(changes)
    if (!isChanged && isSameData(use_other, triedParts)) {
      showToast('提交成功', { icon: 'success' })
      return true
    }
    if (!isChanged && choice.getCheckedPartList().length === 0) return refuse('未做任何修改')

    /** Gives the report's entry in the history, which is the newest. */
    async function hasArrived() {
      const [work, { data }] = await Promise.all([
        fetchWork(),
        progressStoreApi.getStoreLog({ detail_id: id, page: 1, page_size: 1 }),
      ])
      return work && isChanged && saysNothing(reportChanges(work, fields, images)) && data.list[0]
    }
    const { company_id: _, ...work } = info
    triedParts = isChanged ? use_other : undefined
    const report = { ...work, ...valuesOf(fields), images, use_other }
    const { data: entry } = await projectApi.api_progress_store_sub(report, { hasArrived })
    // The user goes on to the next room meanwhile.
    inBackground(() => progressStoreApi.postProjectStoreLog({ ...entry, data: changes })).catch(
      reportUnhandled,
    )
    return entry
  }

  /** Gives nothing if the report was not saved. The user has then been told why. */
  async function save(): Promise<unknown> {
    if (!(await uploads.whenUploaded())) return undefined
    moveDateToToday()
    if (form.showOwnFault()) return undefined
    return saveForm(form, { is: 'saved', fetchPresent, send })
  }

  const remove = () => projectApi.api_progress_del_sub({ project_sn, area_id, id })

  onShow(moveDateToToday)

  return { form, choice, draft, uploads, save, remove }
}

// A report on a work, from what is entered to its entry in the work's history.
import { reactive } from 'vue'
import { saveForm, useForm, type FormContent } from '@/engines/forms'
import { storeFile, useUploads } from '@/engines/media'
import { amountKey, dateText, deepCloneByJSON, isSameData } from '@/lib'
import { useUnsaved } from '@/saving'
import { projectApi, type FormField, type ProgressLog, type SubItem } from '@/server'
import { holdMask, inBackground, onShow, onSuspend, onUnload, refuse, showToast, useOwnPage } from '@/shell'
import { useCaller } from '@/store'
import { fetchPart } from '../parts/fetchPart'
import { reportChanges, reportFile, saysNothing } from './reportChanges'
import { usePartChoice } from './usePartChoice'
import { reportFault, reportFields, valuesOf } from './workForm'
import { explainReports, fetchHistory, findArrived, type SentReport } from './workHistory'

const PLAN_REVERSED = '【计划开始时间】不能大于【计划完成时间】'

const today = () => dateText(Date.now())

/** The server writes the amount with decimals, which would look like a change, and may write no progress before a report. */
const withPlainValues = (work: SubItem): SubItem => ({
  ...work,
  acreage: amountKey(work.acreage),
  progress_rate: work.progress_rate || 0,
})

/** The only values that further parts take over. */
function progressIn(fields: readonly FormField[]) {
  const { progress_rate, reporting_time } = valuesOf(fields)
  return [progress_rate, reporting_time]
}

function isReversed(fields: readonly FormField[]): boolean {
  const { plan_start_time: start, plan_finish_time: finish } = valuesOf(fields)
  return start !== '' && finish !== '' && start > finish
}

/** `info` belongs to the page's query, and is updated here, so that a reload brings the page back with the newest data. */
export function useReport(info: SubItem) {
  const { project_sn, area_id, id } = Object.assign(info, withPlainValues(info))
  const { company_id: folder } = useCaller()
  const { takeKept } = useOwnPage()
  const draft = reactive({ images: [...(info.images ?? [])] })
  const choice = usePartChoice(project_sn, id)
  let hasClearedDate = false
  let hasSent = false
  let history: ProgressLog[] = []
  /** The reports that have been sent without an answer, the newest first. Each of them may have arrived. */
  let unsure = (takeKept('reports') ?? []) as SentReport[]
  onSuspend(() => (unsure.length > 0 ? { reports: unsure } : undefined))

  const firstDay = today()
  const form = useForm({
    formjsFun: checkPlan,
    faultOf: (fields) => (hasClearedDate ? PLAN_REVERSED : reportFault(fields)),
  })
  form.start({ table_field: reportFields(info, firstDay) }, { ...info, reporting_time: firstDay })
  const { prepareSave } = useUnsaved(() => draft)

  const uploads = useUploads(async (file, signal) => {
    const stored = await storeFile(file, { folder, signal })
    draft.images.push(reportFile(stored, file))
  })

  async function fetchWork() {
    const { list } = await fetchPart(project_sn, area_id)
    return list.map(withPlainValues).find((work) => work.id === id)
  }

  /** Reads the work again. Merges the photos at once, and gives the fields, which `saveForm` merges. */
  async function fetchPresent() {
    const isWanted = await prepareSave(async () => {
      const work = await fetchWork()
      // If the work has been deleted, the server will refuse the report, and say so.
      if (work) {
        history = await fetchHistory(id)
        Object.assign(info, work)
      }
      return { images: info.images ?? [] }
    })
    const config = { table_field: reportFields(info, today()) }
    return isWanted && { config, data: { main: { ...info, reporting_time: firstDay } } }
  }

  async function fetchArrived() {
    const [work, entries] = await Promise.all([fetchWork(), fetchHistory(id)])
    return work ? findArrived(unsure, work, entries) : []
  }

  /** A report that was left open overnight counts for the day of its save, unless the user has picked one. */
  function moveDateToToday(): void {
    const date = form.cells.value.find(({ field }) => field.field_sign === 'reporting_time')
    if (!date) return
    Object.assign(date.field, { end: today() })
    if (!date.isTouched) date.compute(today())
  }

  function checkPlan(field: FormField): void {
    if (!field.field_sign.startsWith('plan_') || !isReversed(form.fields.value)) return
    refuse(PLAN_REVERSED)
    Object.assign(field, { value: '' })
    hasClearedDate = true
  }

  async function sendReport(report: SentReport): Promise<unknown> {
    const { company_id: _, ...work } = info
    const { fields, images, use_other } = report
    hasSent = true
    unsure.unshift(report)
    const hasArrived = async () => (await fetchArrived()).find((found) => found.report === report)?.entry
    const sent = { ...work, ...valuesOf(fields), images, use_other }
    const answer = await projectApi.api_progress_store_sub(sent, { hasArrived })
    explainReports([{ report, entry: answer.data }])
    return answer
  }

  async function send({ fields }: FormContent): Promise<unknown> {
    const arrived = findArrived(unsure, info, history)
    explainReports(arrived)
    const images = deepCloneByJSON(draft.images)
    const own = reportChanges(info, fields, images)
    // A server may enter a report into the history only with its changes. One that has arrived without them is sent again.
    const isUnlogged = (report: SentReport) => saysNothing(reportChanges(info, report.fields, report.images))
    const changes = (!arrived.length && saysNothing(own) && unsure.find(isUnlogged)?.changes) || own
    const reached = arrived
      .filter(({ report }) => isSameData(progressIn(report.fields), progressIn(fields)))
      .flatMap(({ report }) => report.use_other)
    const isMissing = (part: string) => !reached.includes(part)
    if (saysNothing(changes) && !choice.getCheckedPartList().some(isMissing)) {
      if (arrived.length === 0) return refuse('未做任何修改')
      showToast('提交成功', { icon: 'success', mask: true })
      return arrived
    }
    const before = history.map(({ record_id }) => record_id)
    const isNamed = (part: string) => part === area_id || isMissing(part)
    const use_other = choice.partsOr(area_id).filter(isNamed)
    return sendReport({ fields, images, changes, before, use_other })
  }

  /** Gives nothing if the report was not saved. The user has then been told why. */
  async function save(): Promise<unknown> {
    const mask = uploads.runningCount.value > 0 ? holdMask('正在上传') : undefined
    if (!(await uploads.whenUploaded().finally(() => mask?.release()))) return undefined
    hasClearedDate = false
    moveDateToToday()
    if (form.showOwnFault()) return undefined
    const wasReversed = isReversed(form.fields.value)
    const saved = await saveForm(form, {
      is: 'saved',
      fetchPresent,
      // The user and a colleague may each have moved one end of the plan.
      getRest: (fields) => (isReversed(fields) && !wasReversed ? refuse(PLAN_REVERSED) : true),
      send,
    })
    if (saved) unsure = []
    return saved
  }

  async function remove(): Promise<void> {
    const hasArrived = async () => !(await fetchWork())
    await projectApi.api_progress_del_sub({ project_sn, area_id, id }, { hasArrived })
    hasSent = true
  }

  onShow(moveDateToToday)
  onUnload(() => {
    // A report without an answer may have arrived. Its entry in the history then still lacks the changes.
    if (unsure.length > 0) void inBackground(fetchArrived).then(explainReports, () => undefined)
  })

  return { form, choice, draft, uploads, save, remove, hasSent: () => hasSent }
}

// A report on a work, from what is entered to its entry in the work's history.
import { reactive } from 'vue'
import { useForm } from '@/engines/forms'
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

/** The server writes it with its decimals, which would look like a change. */
const withPlainAmount = (work: SubItem): SubItem => ({ ...work, acreage: amountKey(work.acreage) })

/** What further parts take over. */
function progressIn(fields: readonly FormField[]) {
  const { progress_rate, reporting_time } = valuesOf(fields)
  return [progress_rate, reporting_time]
}

/** `info` is of the page's query, and follows the server. So a reload brings the page back with what was known last. */
export function useReport(info: SubItem) {
  const { project_sn, area_id, id } = Object.assign(info, withPlainAmount(info))
  const { company_id: folder } = useCaller()
  const { takeKept } = useOwnPage()
  const draft = reactive({ images: [...(info.images ?? [])] })
  const choice = usePartChoice(project_sn, id)
  let hasClearedDate = false
  let hasSent = false
  let history: ProgressLog[] = []
  /** What was sent, the newest first, while nobody knows whether it has arrived. */
  let unsure = (takeKept('reports') ?? []) as SentReport[]
  onSuspend(() => (unsure.length > 0 ? { reports: unsure } : undefined))

  const firstDay = today()
  const form = useForm({ formjsFun: checkPlan })
  form.start({ table_field: reportFields(info, firstDay) }, { ...info, reporting_time: firstDay })
  const { takeNewer } = useUnsaved(() => draft)

  const uploads = useUploads(async (file, signal) => {
    draft.images.push(reportFile(await storeFile(file, { folder, signal }), file))
  })

  async function fetchWork() {
    const { list } = await fetchPart(project_sn, area_id)
    return list.map(withPlainAmount).find((work) => work.id === id)
  }

  async function fetchPresent() {
    const work = await fetchWork()
    // Where it is gone, the server says so.
    if (work) {
      history = await fetchHistory(id)
      Object.assign(info, work)
    }
    return { images: info.images ?? [] }
  }

  async function fetchArrived() {
    const [work, entries] = await Promise.all([fetchWork(), fetchHistory(id)])
    return work ? findArrived(unsure, work, entries) : []
  }

  /** Takes over what others have reported since. False where the user has to look at it again. */
  async function takeNewerReport(): Promise<boolean> {
    if (!(await takeNewer(fetchPresent))) return false
    const config = { table_field: reportFields(info, today()) }
    const isAgreed = await form.takeNewer({ config, data: { main: { ...info, reporting_time: firstDay } } })
    if (!isAgreed) refuse('请核对后再次保存')
    return isAgreed
  }

  /** A report that was left open overnight counts for the day of its save, unless the user has picked one. */
  function moveDateToToday(): void {
    const date = form.cells.value.find(({ field }) => field.field_sign === 'reporting_time')
    if (!date) return
    Object.assign(date.field, { end: today() })
    if (!date.isTouched) date.write(today())
  }

  function isPlanReversed(): boolean {
    const { plan_start_time: start, plan_finish_time: finish } = valuesOf(form.fields.value)
    return start !== '' && finish !== '' && start > finish
  }

  function checkPlan(field: FormField): void {
    if (!field.field_sign.startsWith('plan_') || !isPlanReversed()) return
    refuse(PLAN_REVERSED)
    Object.assign(field, { value: '' })
    hasClearedDate = true
  }

  /** All that has been entered has arrived in the page. Otherwise the user has been told what has not. */
  async function settle(): Promise<boolean> {
    const mask = uploads.runningCount.value > 0 ? holdMask('正在上传') : undefined
    const areUploaded = await uploads.whenUploaded().finally(() => mask?.release())
    hasClearedDate = false
    return areUploaded && (await form.settle()) && !hasClearedDate
  }

  async function send(report: SentReport): Promise<void> {
    const { company_id: _, ...work } = info
    const { fields, images, use_other } = report
    hasSent = true
    unsure.unshift(report)
    const hasArrived = async () => (await fetchArrived()).find((found) => found.report === report)?.entry
    const answering = projectApi.api_progress_store_sub(
      { ...work, ...valuesOf(fields), images, use_other },
      { hasArrived },
    )
    form.noteSending(answering)
    explainReports([{ report, entry: (await answering).data }])
  }

  /** Gives true once all is saved, and nothing where the user has been told why it is not. */
  async function save(): Promise<true | undefined> {
    if (!(await settle())) return undefined
    moveDateToToday()
    const fault = reportFault(form.fields.value)
    if (fault) {
      const cells = form.cells.value.filter(({ field }) => field === fault.field)
      form.showFault({ message: fault.message, cells })
      return undefined
    }
    const wasReversed = isPlanReversed()
    if (!(await takeNewerReport())) return undefined
    // Each may have moved one end of it.
    if (!wasReversed && isPlanReversed()) return refuse(PLAN_REVERSED)

    const arrived = findArrived(unsure, info, history)
    explainReports(arrived)
    const { fields } = form
    const changes = reportChanges(info, fields.value, draft.images)
    const reached = arrived
      .filter(({ report }) => isSameData(progressIn(report.fields), progressIn(fields.value)))
      .flatMap(({ report }) => report.use_other)
    const isMissing = (part: string) => !reached.includes(part)
    if (!saysNothing(changes) || choice.getCheckedPartList().some(isMissing)) {
      const before = history.map(({ record_id }) => record_id)
      const report = deepCloneByJSON({ fields: fields.value, images: draft.images, changes, before })
      const isNamed = (part: string) => part === area_id || isMissing(part)
      await choice.sendToParts(area_id, (parts) => send({ ...report, use_other: parts.filter(isNamed) }))
    } else if (arrived.length === 0) return refuse('未做任何修改')
    else showToast('提交成功', { icon: 'success', mask: true })
    form.noteSaved()
    unsure = []
    return true
  }

  async function remove(): Promise<void> {
    const hasArrived = async () => !(await fetchWork())
    await projectApi.api_progress_del_sub({ project_sn, area_id, id }, { hasArrived })
    hasSent = true
  }

  onShow(moveDateToToday)
  onUnload(() => {
    // They were told to look for it in the list.
    if (unsure.length > 0) void inBackground(fetchArrived).then(explainReports, () => undefined)
  })

  return { form, choice, draft, uploads, save, remove, hasSent: () => hasSent }
}

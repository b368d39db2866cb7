import { computed, markRaw, onScopeDispose, ref, shallowRef } from 'vue'
import { dateText, debounce, SECOND } from '@/lib'
import { attendRequests, companyApplicationApi, type MonthAttendance } from '@/server'
import { inBackground, onOutdated, onReturn, push, refuse, useOwnPage } from '@/shell'
import { useCaller } from '@/store'
import { useLoad } from '@/widgets'
import { disposeAttendance, type TimelineEntry } from '../rules/timeline'
import { spanOf } from './spans'

export function usePersonalMonth(reissue_ca_id: string) {
  const { isOpen } = useOwnPage()
  const caller = useCaller()

  const today = dateText(Date.now())
  const curDate = ref(today)
  /** YYYY-MM. */
  const month = ref(today.slice(0, 7))
  /** Of all months that have been shown. */
  const days = shallowRef<MonthAttendance>({})

  const { start_time, end_time } = spanOf('month', new Date())
  const totals = useLoad(async () => (await attendRequests.fetchTotals({ start_time, end_time })).data)

  const load = useLoad(async () => {
    const { data } = await attendRequests.fetchMonth({ month: month.value })
    days.value = { ...days.value, ...data }
  })
  const loadSoon = debounce(() => void load.refresh(), SECOND)
  onScopeDispose(loadSoon.cancel)
  onOutdated(load.refresh)
  // A card may have been passed while its page was open.
  onReturn(() => inBackground(load.refresh))
  onReturn(() => inBackground(totals.refresh))

  function turn(next: string): void {
    month.value = next
    loadSoon()
  }

  /** Loads the day's month if it is not there yet, or has failed to load. */
  function pick(day: string): void {
    curDate.value = day
    if (days.value[day]) return
    loadSoon.cancel()
    void load.startOver()
  }

  const selectData = computed(() => {
    const first = curDate.value === today ? `${today.slice(0, 7)}-01` : ''
    return days.value[curDate.value] ?? days.value[first]
  })
  const showList = computed(() =>
    selectData.value && curDate.value <= today ? disposeAttendance(selectData.value, Date.now()) : [],
  )
  const marks = computed(() => {
    const marked = Object.entries(days.value).filter(([, day]) => day?.section?.length)
    return Object.fromEntries(
      marked.map(([date, day]) => [date, day?.sign && day.sign !== '0' ? 'fault' : 'plain'] as const),
    )
  })

  function abnormalFun({ section_time = '' }: TimelineEntry): void {
    if (!reissue_ca_id) return refuse('补卡申请尚未启用，请联系管理员启用!')
    const date = `${selectData.value?.week.date_time ?? ''} ${section_time}`
    push('pages/custom/checkingInRepair', { ca_id: reissue_ca_id, date })
  }

  async function openRepair(entry: TimelineEntry): Promise<void> {
    const id = 'bk_id' in entry ? (entry.bk_id ?? '') : ''
    const { data } = await companyApplicationApi.api_companyApplication_getApp({
      ...caller,
      ca_id: reissue_ca_id,
    })
    if (!isOpen()) return
    push('pages/workbench/details', {
      ca_id: reissue_ca_id,
      id,
      type: 'look',
      app_type: data.app_type,
      pageDataType: 'repairApproval',
      customData: { id },
    })
  }

  return markRaw({
    today,
    load,
    month,
    totals: totals.data,
    turn,
    pick,
    selectData,
    showList,
    marks,
    abnormalFun,
    openRepair,
  })
}

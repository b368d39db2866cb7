// The time that a card gives to a missing or wrong punch, and the punches of that day to choose from.
import { ref, shallowRef } from 'vue'
import { dateText, DAY, timeOf } from '@/lib'
import { repairRequests, reportUnhandled, type RepairDay, type RepairShiftEntry } from '@/server'
import { showActionSheet } from '@/shell'
import { tell } from '@/store'

const LATEST = 31 * DAY

/** `isWanted` finds the punch that the page was opened for. */
export function useRepairDay(isWanted: (entry: RepairShiftEntry) => boolean) {
  /** "YYYY-MM-DD hh:mm", or empty. */
  const bukashijian = ref('')
  /** None while it loads. */
  const shiftData = shallowRef<RepairDay>()
  const checked = shallowRef<RepairShiftEntry>()
  let day = ''
  let loading: Promise<void> | undefined
  let isFirst = true

  function clear(): void {
    bukashijian.value = day = ''
    shiftData.value = checked.value = undefined
  }

  async function load(wanted: string): Promise<void> {
    const { data } = await repairRequests.fetchDay({ day: wanted })
    if (wanted !== day) return
    if (data.shift_list.length === 0) {
      clear()
      return tell('当前日期没有排班，无需补卡', { confirmText: '我知道了' })
    }
    shiftData.value = data
    checked.value = (isFirst && data.shift_list.find(isWanted)) || data.shift_list[0]
    isFirst = false
  }

  function change(time: string): void {
    const wanted = time.slice(0, 10)
    if (!wanted) return clear()
    if (timeOf(dateText(Date.now())) - timeOf(wanted) > LATEST) {
      clear()
      return tell('只能提交31个自然日内的补卡，请重新选择日期。')
    }
    bukashijian.value = time
    if (wanted === day) return
    day = wanted
    shiftData.value = checked.value = undefined
    loading = load(wanted).catch((error: unknown) => {
      reportUnhandled(error)
      if (wanted === day) clear()
    })
  }

  async function changeShift(): Promise<void> {
    const entries = shiftData.value?.shift_list ?? []
    const picked = entries[(await showActionSheet(entries.map(({ text }) => text))) ?? -1]
    if (!picked) return
    checked.value = picked
    bukashijian.value = `${day} ${picked.time}`
  }

  return { bukashijian, shiftData, checked, change, changeShift, clear, whenLoaded: async () => loading }
}

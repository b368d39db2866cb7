// A punch on its way from the tap to the server. `Punch` draws the page. A punch in time is sent at once. Any other punch is
// completed by the user, and the day is loaded again before that punch is sent.
import { computed, markRaw, watch } from 'vue'
import { device } from '@/device'
import { dateText, delay, isOn, MINUTE, SECOND, wholeSeconds } from '@/lib'
import { useSubmit } from '@/saving'
import type { ClockRecord } from '@/server'
import { holdMask, inBackground, keepPageOpen, onOutdated, refuse, useNow, usePage } from '@/shell'
import { useMineStore } from '@/store'
import { useLoad } from '@/widgets'
import { isSameTurn, judge, judgedPunch, popTitleOf } from '../rules/punches'
import { sectionShowFun, type SectionEntry } from '../rules/punches'
import { addAddress, isAmong, refuseOutdated, sendCompleted, sendPunch, type BegunPunch } from './sendPunch'
import { dueFor, fetchToday, isOutside, madeBy, type Tap, type Today } from './today'
import { usePop } from './usePop'
import { usePosition } from './usePosition'

const LOCK = 15 * SECOND
const LONGEST_MASK = 10 * SECOND
const LONGEST_LOOKUP = 3 * SECOND
/** How long finding the position and loading the day may take, on the weakest network. */
const LONGEST_WAIT = 5 * MINUTE

export function useClocking() {
  const { push, close, isOpen } = usePage('pages/custom/checkingIn')
  const { user } = useMineStore().user_info
  const now = useNow()
  const { photoRemark, pop, popShow, openPop } = usePop()
  let lockedUntil = 0

  const load = useLoad(() => fetchToday())
  const today = load.data
  const next = computed(() => today.value && judge(today.value, now.value))
  const { position, formatted_address, findPlace } = usePosition({ now, today, onDeclined: close })
  const isOutworker = computed(() => isOutside(today.value, position.value))

  /** The user does not wait for the answer, so a failure is not shown. */
  const refreshDay = () => void inBackground(load.refresh)
  // So the day is loaded again every half a minute. The first position comes while it still loads.
  watch(position, (_, last) => last && refreshDay())

  /**
   * Loads the day again: the user may have punched on another phone, or a manager may have changed the shift. The user waits
   * for this, so the first Back stays on the page.
   */
  const waitForDay = async () => (load.data.value = await keepPageOpen(() => fetchToday(true)))

  /** What was loaded no longer counts. A tap waits until the day is there again. */
  function forgetDay(): void {
    load.data.value = undefined
    refreshDay()
  }
  watch(() => dateText(now.value), forgetDay)
  // After a failed save, the server may have a punch that the page does not show.
  onOutdated(forgetDay)

  /** The server has taken a punch. Shows it at once, even if the day cannot be loaded again now. */
  function finish(punch: ClockRecord): void {
    popShow.value = false
    photoRemark.clear()
    lockedUntil = Date.now() + LOCK
    if (today.value) load.data.value = { ...today.value, clock: [...today.value.clock, punch] }
    refreshDay()
    device.vibrateLong().catch(() => undefined)
  }

  // If the answer was lost, the day tells that the punch has arrived. Hours later, its pop-up would be taken for the next punch.
  watch(today, (day) => {
    if (!day || !pop.value || !isAmong(day, pop.value.postObj)) return
    popShow.value = false
    photoRemark.clear()
  })

  function beginOutside(begun: BegunPunch): void {
    const { group } = today.value ?? {}
    if (!group || !isOn(group.enable_outside_check)) return refuse('不允许外勤打卡!')
    const { enable_outside_camera: camera, enable_outside_remark: remark, location } = group
    push('pages/custom/checkingInOut', { ...begun, camera, remark, location }, { outAfter: finish })
  }

  async function begin(begun: BegunPunch, popTitle = popTitleOf(begun.postObj)): Promise<void> {
    const { postObj } = begun
    if (postObj.type === 2) return beginOutside(begun)
    if (popTitle) return openPop(begun, popTitle)
    await sendPunch(postObj)
    finish(postObj)
  }

  /** Finds out where a tap was made, and passes that on with the day. */
  const { submit: takeTap } = useSubmit(async (act: (day: Today, tap: Tap) => unknown) => {
    const time = wholeSeconds(Date.now())
    const mask = holdMask('定位中')
    const place = await keepPageOpen(findPlace)
    // Managers read the address of a punch. Right after a search, the phone does not know it yet.
    if (place) await keepPageOpen(() => Promise.race([addAddress(place), delay(LONGEST_LOOKUP)]))
    mask.release()
    if (!place || !isOpen()) return
    // The place is kept with the tap, because the user may walk away while the day loads.
    const tap = { user_id: user.id, clock_time: time / SECOND, place }
    const day = today.value ?? (await waitForDay())
    // If the phone has slept since the tap, its user waits for what is due by now.
    if (Date.now() > time + LONGEST_WAIT) return refuseOutdated()
    await act(day, tap)
  })

  function clockIn() {
    if (Date.now() < lockedUntil) return refuse('操作过于频繁，请稍后再操作!')
    const shown = today.value
    return takeTap((day, tap) => {
      const due = dueFor(tap, day)
      if (!due) return refuse('当前没有需要打卡的时段')
      // The button has named a punch to the user, and must not send another one.
      const named = shown && dueFor(tap, shown)
      if (named && !isSameTurn(due, named)) return refuseOutdated()
      return begin({ postObj: due, due })
    })
  }

  const upCard = ({ id }: SectionEntry) =>
    takeTap((day, tap) => {
      const section = day.shift?.section.find((held) => held.id === id)
      if (!section) return
      const postObj = judgedPunch({ ...madeBy(tap, day), from_type: 'end' }, section, day)
      return begin({ postObj, due: dueFor(tap, day) }, popTitleOf(postObj) ?? '更新打卡')
    })

  const { submit: popCard } = useSubmit(async () => {
    if (!pop.value || !(await photoRemark.whenUploaded())) return
    const sent = await sendCompleted(pop.value, photoRemark.draft, await waitForDay())
    if (sent) finish(sent)
    else popShow.value = false
  })

  const mask = holdMask('加载中', { isReading: true })
  // The user may never answer the browser's question for the permission.
  void Promise.race([findPlace(), delay(LONGEST_MASK)]).then(() => mask.release())

  return markRaw({
    user,
    now,
    photoRemark,
    formatted_address,
    today,
    next,
    isOutworker,
    position,
    sectionShow: computed(() => (today.value ? sectionShowFun(today.value) : [])),
    pop,
    popShow,
    clockIn,
    upCard,
    popCard,
  })
}

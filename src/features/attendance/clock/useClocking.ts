// A punch on its way from the tap to the server. `Punch` draws the page. A punch in time is sent at once. Any other punch is
// completed by the user, and the day is loaded again before that punch is sent. `upCard` and `popCard` call a punch a card.
import { computed, markRaw, watch } from 'vue'
import { device } from '@/device'
import { delay, isOn, MINUTE, SECOND, wholeSeconds } from '@/lib'
import { useSubmit } from '@/saving'
import type { ClockRecord } from '@/server'
import { holdMask, keepPageOpen, refuse, useNow, usePage } from '@/shell'
import { useMineStore } from '@/store'
import { isDateWrong } from '../rules/periods'
import { duePunch, isSameTurn, judge, judgedPunch, popTitleOf, sectionShowFun } from '../rules/punches'
import type { Tap } from '../rules/punches'
import { addAddress, isAmong, refuseOutdated, sendCompleted, sendPunch, type PendingPunch } from './sendPunch'
import { usePop } from './usePop'
import { usePosition, type Place } from './usePosition'
import { isOutside, useToday, type Today } from './useToday'

const LOCK = 15 * SECOND
const LONGEST_MASK = 10 * SECOND
const LONGEST_LOOKUP = 3 * SECOND
/** Finding the position and loading the day takes less, even on the weakest network. */
const LONGEST_WAIT = 5 * MINUTE

export function useClocking() {
  const { push, close, isOpen, untilToastIsRead } = usePage('pages/custom/checkingIn')
  const { user } = useMineStore().user_info
  const now = useNow()
  const { photoRemark, pop, popShow, openPop, closePop } = usePop()
  let lockedUntil = 0

  const { today, refreshDay, waitForDay } = useToday(now)
  const next = computed(() => today.value && judge(today.value, now.value))
  const { position, formatted_address, hasSearchFailed, findPlace } = usePosition({
    now,
    today,
    onDeclined: close,
  })
  const isOutworker = computed(() => isOutside(today.value, position.value))

  // The phone finds a new position every half a minute. The first one comes while the day is still loading.
  watch(position, (_, previous) => previous && refreshDay())

  // A punch may have arrived though its answer was lost. Hours later, its pop-up would be taken for that of the next punch.
  watch(today, (day) => day && pop.value && isAmong(day, pop.value.postObj) && closePop())

  /** The server has taken the punch. Shows it at once, even if the day cannot be loaded again now. */
  function finishPunch(punch: ClockRecord): void {
    closePop()
    lockedUntil = Date.now() + LOCK
    if (today.value) today.value = { ...today.value, clock: [...today.value.clock, punch] }
    refreshDay()
    device.vibrateLong().catch(() => undefined)
    // A second tap would put a refusal in the place of the success.
    void untilToastIsRead()
  }

  function openOutsidePage(pending: PendingPunch): void {
    const { group } = today.value ?? {}
    if (!group || !isOn(group.enable_outside_check)) return refuse('不允许外勤打卡!')
    const { enable_outside_camera: camera, enable_outside_remark: remark, location } = group
    push('pages/custom/checkingInOut', { ...pending, camera, remark, location }, { outAfter: finishPunch })
  }

  /** Sends a punch in time. Any other is first completed by the user, on a page of its own or in the pop-up. */
  async function beginPunch(pending: PendingPunch, popTitle = popTitleOf(pending.postObj)): Promise<void> {
    const { postObj } = pending
    if (postObj.type === 2) return openOutsidePage(pending)
    if (popTitle) return openPop(pending, popTitle)
    await sendPunch(postObj)
    finishPunch(postObj)
  }

  async function findPlaceOfTap(): Promise<Place | undefined> {
    const mask = holdMask('定位中')
    const place = await findPlace()
    // Managers read the address of a punch. Right after a search, the phone does not know it yet.
    if (place) await Promise.race([addAddress(place), delay(LONGEST_LOOKUP)])
    mask.release()
    return place
  }

  /** Finds out where a tap was made, and passes that on with the day. */
  const { submit: locateTap } = useSubmit(async (act: (day: Today, tap: Tap) => unknown) => {
    const time = wholeSeconds(Date.now())
    const place = await keepPageOpen(findPlaceOfTap)
    if (!place || !isOpen()) return
    // The user may walk away while the day loads. Then `place` is still that of the tap.
    const day = today.value ?? (await waitForDay())
    // If the phone has slept since the tap, it may have found its position hours later, and somewhere else.
    if (Date.now() > time + LONGEST_WAIT) return refuseOutdated()
    // The punch would replace that of an earlier day.
    if (isDateWrong(day.shift?.section ?? [], time)) return refuse('手机日期可能有误，请核对后再打卡')
    const type = isOutside(day, place) ? 2 : 1
    await act(day, { user_id: user.id, clock_time: time / SECOND, ...place, type })
  })

  function clockIn() {
    if (Date.now() < lockedUntil) return refuse('操作过于频繁，请稍后再操作!')
    const shown = today.value
    return locateTap((day, tap) => {
      const postObj = duePunch(day, tap)
      if (!postObj) return refuse('当前没有需要打卡的时段')
      // The button has named a punch to the user, and must not send another one.
      const named = shown && duePunch(shown, tap)
      if (named && !isSameTurn(postObj, named)) return refuseOutdated()
      return beginPunch({ postObj, due: postObj })
    })
  }

  /** Replaces the end of a period by a later one. */
  const upCard = ({ id }: { id?: string }) =>
    locateTap((day, tap) => {
      const section = day.shift?.section.find((held) => held.id === id)
      if (!section) return refuseOutdated()
      const postObj = judgedPunch(tap, 'end', section, day)
      return beginPunch({ postObj, due: duePunch(day, tap) }, popTitleOf(postObj) ?? '更新打卡')
    })

  const { submit: popCard } = useSubmit(async () => {
    if (!pop.value || !(await photoRemark.whenUploaded())) return
    const sent = await sendCompleted(pop.value, photoRemark.draft, await waitForDay())
    if (sent) finishPunch(sent)
    else popShow.value = false
  })

  const loadingMask = holdMask('加载中', { isReading: true })
  // The user may never answer the browser's question for the permission.
  void Promise.race([findPlace(), delay(LONGEST_MASK)]).then(() => loadingMask.release())

  return markRaw({
    user,
    now,
    photoRemark,
    formatted_address,
    hasSearchFailed,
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

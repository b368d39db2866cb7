// The course of a punch, from the tap to the server. `Punch` draws it. One in time is sent at once. Any other asks for the
// day first, and is completed by the user.
import { computed, markRaw, ref, shallowRef, watch } from 'vue'
import { device } from '@/device'
import { dateText, delay, isOn, SECOND, secondsOf } from '@/lib'
import type { ClockRecord, PunchKind, TimedSection } from '@/server'
import { holdBack, holdMask, inBackground, onOutdated, onShow, refuse, useNow, usePage } from '@/shell'
import { useMineStore } from '@/store'
import { useLoad, useSubmit } from '@/widgets'
import { pointInsideCircle } from '../rules/places'
import { judge, judgedPunch, popTitleOf, sectionShowFun, type SectionEntry } from '../rules/punches'
import { sendCompleted, sendPunch } from './sendPunch'
import { fetchToday, type Today } from './today'
import { usePhotoRemark } from './usePhotoRemark'
import { usePosition } from './usePosition'

const LOCK = 15 * SECOND
const LONGEST_WAIT = 10 * SECOND

const isSameTurn = (one: ClockRecord, other: ClockRecord) =>
  one.from_type === other.from_type && one.section_id === other.section_id

export function useClocking() {
  const { push, close } = usePage('pages/custom/checkingIn')
  const { user } = useMineStore().user_info
  const now = useNow()
  const note = usePhotoRemark()
  const place = usePosition({ now, onDue: refresh, onDeclined: close })
  let lockedUntil = 0

  const load = useLoad(() => fetchToday())
  const today = load.data
  const next = computed(() => today.value && judge(today.value, now.value))
  const isOutworker = computed(() => {
    const { position } = place
    const places = today.value?.group?.location
    return (
      places !== undefined &&
      !places.some((held) => position.value && pointInsideCircle(position.value, held))
    )
  })

  /** The punch that waits for its confirmation. */
  const pop = shallowRef<{ popTitle: string; record: ClockRecord }>()
  const popShow = ref(false)

  /** Nobody waits for it, so a broken line is not told. */
  const refreshDayQuietly = () => void inBackground(load.refresh)

  function refresh(): void {
    void place.locate()
    refreshDayQuietly()
  }

  /** The server has taken it. The day shows it at once, even if the line breaks now. */
  function showTaken(punch: ClockRecord): void {
    note.clear()
    if (today.value) load.data.value = { ...today.value, clock: [...today.value.clock, punch] }
    refreshDayQuietly()
  }

  function finish(punch: ClockRecord): void {
    popShow.value = false
    lockedUntil = Date.now() + LOCK
    showTaken(punch)
    device.vibrateLong().catch(() => undefined)
  }

  function punchFor(section: TimedSection | undefined, from_type: PunchKind, day: Today, time: number) {
    const { latitude = 0, longitude = 0 } = place.position.value ?? {}
    const here = {
      clock_time: time / SECOND,
      address: place.formatted_address.value,
      latitude,
      longitude,
      type: isOutworker.value ? 2 : 1,
    } as const
    return judgedPunch({ user_id: user.id, from_type, ...here }, section, day)
  }

  /** Nothing after the last period. */
  function duePunch(day: Today, time: number): ClockRecord | undefined {
    const { section, from_type } = judge(day, time)
    return day.shift && !section ? undefined : punchFor(section, from_type, day, time)
  }

  function beginOutside(postObj: ClockRecord): void {
    const { group } = today.value ?? {}
    if (!group || !isOn(group.enable_outside_check)) return refuse('不允许外勤打卡!')
    const { enable_outside_camera: camera, enable_outside_remark: remark, location } = group
    const outAfter = () => showTaken(postObj)
    push('pages/custom/checkingInOut', { postObj, camera, remark, location }, { outAfter })
  }

  async function begin(record: ClockRecord, popTitle = popTitleOf(record)): Promise<void> {
    if (record.type === 2) return beginOutside(record)
    if (!popTitle) {
      await sendPunch(record)
      return finish(record)
    }
    // What was noted for a punch that has been dropped belongs to no other.
    if (pop.value && !isSameTurn(pop.value.record, record)) note.clear()
    pop.value = { popTitle, record }
    popShow.value = true
  }

  const { submit } = useSubmit(async (act: (day: Today, time: number) => Promise<void>) => {
    if (today.value && place.position.value) return act(today.value, secondsOf(Date.now()))
    refresh()
    return refuse('正在获取定位和考勤信息，请稍后再打卡')
  })

  const clockIn = () =>
    submit(async (day, time) => {
      if (time < lockedUntil) return refuse('操作过于频繁，请稍后再操作!')
      const shown = next.value
      let record = duePunch(day, time)
      // They may have punched in time on another phone, which a late one would replace.
      if (!record || popTitleOf(record)) {
        load.data.value = await fetchToday(true).finally(holdBack())
        record = duePunch(load.data.value, time)
      }
      if (!record) return refuse('当前没有需要打卡的时段')
      // It takes the punch that its text has named, and no other.
      if (record.from_type !== shown?.from_type || record.number !== (shown.section?.number ?? 1))
        return refuse('打卡时段已更新，请核对后再打卡')
      await begin(record)
    })

  const upCard = ({ id }: SectionEntry) =>
    submit(async (day, time) => {
      const section = day.shift?.section.find((held) => held.id === id)
      if (!section) return
      const record = punchFor(section, 'end', day, time)
      await begin(record, popTitleOf(record) ?? '更新打卡')
    })

  const { submit: popCard } = useSubmit(async () => {
    if (!pop.value || !(await note.whenUploaded())) return
    const { record } = pop.value
    await sendCompleted(record, note.draft)
    finish(record)
  })

  // What was loaded on an earlier day counts as nothing.
  watch(
    () => dateText(now.value),
    () => void inBackground(load.reload),
  )
  onShow((reason) => reason === 'app' && refresh())
  onOutdated(refreshDayQuietly)

  const mask = holdMask('加载中', { isReading: true })
  // A browser's question for the permission may never be answered.
  void Promise.race([place.locate(), delay(LONGEST_WAIT)]).finally(() => mask.release())
  void place.testPermission()

  return markRaw({
    user,
    now,
    note,
    formatted_address: place.formatted_address,
    today,
    next,
    isOutworker,
    position: place.position,
    sectionShow: computed(() => (today.value ? sectionShowFun(today.value) : [])),
    pop,
    popShow,
    clockIn,
    upCard,
    popCard,
  })
}

export type Clocking = ReturnType<typeof useClocking>

// The course of a punch: from the tap, past the day's data and the judgement, to the server. `Punch` draws it.
import { computed, markRaw, ref, shallowRef, watch } from 'vue'
import { device } from '@/device'
import { dateText, delay, isOn, SECOND, secondsOf } from '@/lib'
import {
  attendRequests,
  inBackground,
  isRefusal,
  type ClockRecord,
  type PunchKind,
  type TimedSection,
} from '@/server'
import { holdBack, holdMask, onOutdated, onShow, refuse, showToast, useNow, usePage } from '@/shell'
import { useMineStore } from '@/store'
import { useLoad, useSubmit } from '@/widgets'
import { pointInsideCircle } from '../rules/places'
import {
  judge,
  judgedPunch,
  judgePost,
  popTitleOf,
  sectionShowFun,
  type SectionEntry,
} from '../rules/punches'
import { isSamePunch, isSameTurn, judgedAnew, readToday, withPunch, type Today } from './today'
import { usePhotoRemark } from './usePhotoRemark'
import { usePosition } from './usePosition'

const LOCK = 15 * SECOND
const LONGEST_WAIT = 10 * SECOND
const PAUSE = 5 * SECOND

interface LoadedDay extends Today {
  /** YYYY-MM-DD. */
  loadedOn: string
  /** What `changeCount` was when it was asked for. */
  changesBefore: number
}

export function useClocking() {
  const { push, close } = usePage('pages/custom/checkingIn')
  const { user } = useMineStore().user_info
  const now = useNow()
  const note = usePhotoRemark()
  // A tap asks for the day by itself, and waits for its own answer.
  const place = usePosition({ now, onDue: () => busy.value || refresh(), onDeclined: close })

  /** Grows with everything that may have made the loaded day untrue. */
  let changeCount = 0
  let lockedUntil = 0
  /** Until its answer has come, which may be never. */
  let lastSent: ClockRecord | undefined

  /** The day is asked for by itself too, a while after the last answer. */
  const asking = { count: 0, endedAt: 0 }

  const answer = useLoad(async (): Promise<LoadedDay> => {
    const changesBefore = changeCount
    asking.count++
    try {
      const { data } = await attendRequests.fetchToday()
      return { ...readToday(data), loadedOn: dateText(Date.now()), changesBefore }
    } finally {
      asking.count--
      asking.endedAt = Date.now()
    }
  })
  /** What was loaded on an earlier day counts as nothing. */
  const today = computed(() => {
    const loaded = answer.data.value
    return loaded?.loadedOn === dateText(now.value) ? loaded : undefined
  })
  const isCurrent = () => today.value?.changesBefore === changeCount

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
  /** A manager may have changed the shift since the tap. */
  let isRefused = false

  /** Nobody waits for it, so a broken line is not told: it may have gone just after a punch was taken. */
  const follow = () => void inBackground(answer.refresh)

  function refresh(): void {
    void place.locate()
    follow()
  }

  function noteSending(record: ClockRecord): void {
    lastSent = record
    changeCount++
  }

  /** The server has taken a punch. The day shows it before it comes anew. */
  function outAfter(): void {
    const [day, taken] = [answer.data.value, lastSent]
    lastSent = undefined
    note.clear()
    if (day && taken) answer.data.value = withPunch(day, taken)
    follow()
  }

  function finish(): void {
    popShow.value = false
    lockedUntil = Date.now() + LOCK
    outAfter()
    device.vibrateLong().catch(() => undefined)
  }

  /** Data that do not know of the last punch would offer it a second time. Nothing where they show that it was taken. */
  async function bringUpToDate(): Promise<Today | undefined> {
    if (isCurrent()) return today.value
    const perhapsTaken = lastSent
    const mask = holdMask('加载中', { isReading: true })
    await answer.refresh().finally(holdBack())
    mask.release()
    return isCurrent() && lastSent === perhapsTaken ? today.value : undefined
  }

  async function send(record: ClockRecord): Promise<void> {
    if (!(await bringUpToDate())) return
    noteSending(record)
    try {
      await attendRequests.clockIn(record)
    } finally {
      // What was asked for meanwhile may have been answered without it.
      changeCount++
    }
    finish()
  }

  function recordOf(
    from_type: PunchKind,
    section: TimedSection | undefined,
    day: Today,
    time: number,
  ): ClockRecord {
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

  async function begin(record: ClockRecord, { group }: Today, popTitle = popTitleOf(record)): Promise<void> {
    if (record.type === 2) {
      if (!group || !isOn(group.enable_outside_check)) return refuse('不允许外勤打卡!')
      const { enable_outside_camera: camera, enable_outside_remark: remark, location } = group
      push(
        'pages/custom/checkingInOut',
        { postObj: record, camera, remark, location },
        { noteSending, outAfter },
      )
    } else if (popTitle) {
      // What was noted for a punch that has been dropped belongs to no other.
      if (pop.value && !isSameTurn(pop.value.record, record)) note.clear()
      pop.value = { popTitle, record }
      isRefused = false
      popShow.value = true
    } else {
      await send(record)
    }
  }

  /** The day's data, for somebody who is about to punch. Nothing where they have to wait, or have punched already. */
  async function readyDay(): Promise<Today | undefined> {
    if (today.value && place.position.value) return bringUpToDate()
    void place.locate()
    void answer.refresh()
    return refuse('正在获取定位和考勤信息，请稍后再打卡')
  }

  /**
   * They may have punched in time on another phone since the day was loaded, and a late punch would replace that one.
   * Where nothing is due any more, the next day may have begun.
   */
  function doubtIfLate(time: number): void {
    const [shift, { section, from_type = 'start' } = {}] = [today.value?.shift, next.value]
    if (shift && (!section || judgePost(from_type, section, shift, time).is_late)) changeCount++
  }

  const { busy, submit } = useSubmit((act: (time: number) => Promise<void>) => act(secondsOf(Date.now())))

  const clockIn = () =>
    submit(async (time) => {
      if (time < lockedUntil) return refuse('操作过于频繁，请稍后再操作!')
      const shown = next.value
      doubtIfLate(time)
      const day = await readyDay()
      if (!day) return
      const { section, from_type } = judge(day, time)
      if (day.shift && !section) return refuse('当前没有需要打卡的时段')
      // It takes the punch that its text has named, and no other.
      if (from_type !== shown?.from_type || section?.number !== shown.section?.number)
        return refuse('打卡时段已更新，请核对后再打卡')
      await begin(recordOf(from_type, section, day, time), day)
    })

  const upCard = ({ id }: SectionEntry) =>
    submit(async (time) => {
      const day = await readyDay()
      const section = day?.shift?.section.find((held) => held.id === id)
      if (!day || !section) return
      const record = recordOf('end', section, day, time)
      await begin(record, day, popTitleOf(record) ?? '更新打卡')
    })

  const popCard = () =>
    submit(async () => {
      if (!pop.value || !(await note.whenUploaded())) return
      let { record } = pop.value
      if (isRefused) {
        const day = await bringUpToDate()
        if (!day) return
        record = judgedAnew(record, day)
      }
      await send({ ...record, ...note.draft }).catch((error: unknown) => {
        isRefused = isRefusal(error)
        throw error
      })
    })

  // A punch whose answer was lost has arrived after all.
  watch(
    answer.data,
    (day) => {
      if (!lastSent || !day?.clock.some((held) => lastSent && isSamePunch(held, lastSent))) return
      showToast('打卡成功', { icon: 'success' })
      finish()
    },
    { flush: 'sync' },
  )
  watch(
    () => dateText(now.value),
    () => refresh(),
  )
  watch(now, (time) => {
    const isIdle = !busy.value && asking.count === 0 && time >= asking.endedAt + PAUSE
    if (isIdle && !isCurrent()) follow()
  })
  onShow((reason) => reason === 'app' && refresh())
  onOutdated(follow)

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

// The phone's position and its address. A tap counts only with a position that was found within a minute of it. At any other
// time, the phone may have been elsewhere: at home, with the app in the background.
import { onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { device, findAddress, PositionOff, systemInfo, type Position } from '@/device'
import { afterPaint, delay, MINUTE, SECOND } from '@/lib'
import { holdBack, holdMask, refuse } from '@/shell'
import { popup } from '@/store'
import { pointInsideCircle } from '../rules/places'

const PERIOD = 30 * SECOND
/** In metres. */
const SAME_PLACE = 100
export const LONGEST_WAIT = 10 * SECOND
export const NOT_FOUND = '定位失败，请重试!'
const HOW_TO_ALLOW =
  '请在手机的系统设置中允许当前应用使用位置信息，并在浏览器的网站设置中允许本网站定位，然后重试。'

const whenShown = () =>
  new Promise((resolve) => document.addEventListener('visibilitychange', resolve, { once: true }))

interface Options {
  now: Readonly<Ref<number>>
  /** Called half a minute after a position was found, to call `locate` again. After a failure, it is not called. */
  onDue: () => unknown
  /** The user does not want to turn positions on. */
  onDeclined: () => unknown
}

export function usePosition({ now, onDue, onDeclined }: Options) {
  const position = shallowRef<Position>()
  const formatted_address = ref('')
  let dueAt = Infinity
  let foundAt = 0
  const isLooking = ref(false)
  let lastAsked = 0
  let isAsking = false
  let isGone = false

  async function openSettings() {
    if (device.openAppSettings) {
      await device.openAppSettings()
      return
    }
    const answer = await popup.ask({ title: '提示', content: HOW_TO_ALLOW, showCancel: false })
    if (!answer || systemInfo.os !== 'ios') return
    // An iPhone's browser asks again only once the page is loaded anew. The dialog's step back in the history would stop that.
    await afterPaint()
    location.reload()
  }

  async function offer(content: string, confirm: () => unknown): Promise<void> {
    if (isAsking || isGone) return
    isAsking = true
    await popup.ask({
      title: '提示',
      content,
      confirmText: '去开启',
      cancelText: '不开启',
      confirm,
      cancel: onDeclined,
    })
    isAsking = false
  }

  async function testPermission(): Promise<void> {
    if (await device.isPositionAllowed()) return
    await offer('您没有开启定位权限,无法打卡,是否前往开启权限?', openSettings)
  }

  async function locate(): Promise<void> {
    const asked = ++lastAsked
    isLooking.value = true
    dueAt = Infinity
    try {
      const found = await device.getPosition()
      if (asked !== lastAsked) return
      isLooking.value = false
      // The address of the last place must not go out with a punch at this one.
      const last = position.value
      if (last && !pointInsideCircle(found, { ...last, offset: SAME_PLACE })) formatted_address.value = ''
      position.value = found
      foundAt = Date.now()
      dueAt = foundAt + PERIOD
      // The button works without the address, and so comes first.
      void afterPaint()
        .then(() => findAddress(found))
        .then((address) => {
          if (asked === lastAsked && address) formatted_address.value = address
        })
    } catch (error) {
      // Some phones give up when the app is hidden. Once it shows, the page begins another search.
      if (document.hidden) await whenShown()
      if (asked !== lastAsked) return
      isLooking.value = false
      refuse(NOT_FOUND)
      if (!(error instanceof PositionOff)) await testPermission()
      else await offer('手机的定位服务已关闭,无法打卡,是否前往开启?', () => device.openPositionSettings?.())
    }
  }

  /** Waits until the phone has found its position, or is unlikely to. A hidden phone may look on only once the app shows. */
  async function whenLooked(): Promise<void> {
    do {
      const ended = new Promise((resolve) => watch(isLooking, resolve, { once: true }))
      await Promise.race([ended, delay(LONGEST_WAIT)])
    } while (isLooking.value && document.hidden)
    // If the search still runs, its position will count. But it may never end, so the next tap begins another search.
    isLooking.value = false
  }

  /** For a tap at `time`: looks for the position if need be, and tells whether it counts. */
  async function isKnownAt(time: number): Promise<boolean> {
    const isNear = () => Math.abs(time - foundAt) <= MINUTE
    if (isNear()) return true
    const mask = holdMask('加载中')
    if (!isLooking.value) void locate()
    await whenLooked().finally(holdBack())
    mask.release()
    return isNear()
  }

  watch(now, (time) => time >= dueAt && onDue())
  onScopeDispose(() => {
    isGone = true
    lastAsked++
    isLooking.value = false
  })

  return { position, formatted_address, locate, whenLooked, isKnownAt, testPermission }
}

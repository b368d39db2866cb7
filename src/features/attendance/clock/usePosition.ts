// The phone's position and its address. `onDue` tells the page when to call `locate` again.
import { onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { device, findAddress, PositionOff, systemInfo, type Position } from '@/device'
import { afterPaint, delay, SECOND } from '@/lib'
import { holdBack, holdMask, refuse } from '@/shell'
import { popup } from '@/store'

const PERIOD = 30 * SECOND
export const LONGEST_WAIT = 10 * SECOND
export const NOT_FOUND = '定位失败，请重试!'
const HOW_TO_ALLOW =
  '请在手机的系统设置中允许当前应用使用位置信息，并在浏览器的网站设置中允许本网站定位，然后重试。'

interface Options {
  now: Readonly<Ref<number>>
  /** Called half a minute after a position was found. After a failure, it is not called. */
  onDue: () => unknown
  /** The user does not want to turn positions on. */
  onDeclined: () => unknown
}

export function usePosition({ now, onDue, onDeclined }: Options) {
  const position = shallowRef<Position>()
  const formatted_address = ref('')
  let dueAt = Infinity
  let foundAt = 0
  /** None after a failure. */
  let search: Promise<unknown> | undefined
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
    dueAt = Infinity
    const finding = device.getPosition()
    search = finding.catch(() => undefined)
    try {
      const found = await finding
      if (asked !== lastAsked) return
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
      if (asked !== lastAsked) return
      search = undefined
      refuse(NOT_FOUND)
      if (!(error instanceof PositionOff)) await testPermission()
      else await offer('手机的定位服务已关闭,无法打卡,是否前往开启?', () => device.openPositionSettings?.())
    }
  }

  /**
   * For a tap. While the app was in the background, the phone may have gone from home to the site, so the tap waits for the
   * new position. If that cannot be found soon, the last one counts.
   */
  async function whenRenewed(): Promise<void> {
    if (Date.now() < foundAt + 2 * PERIOD) return
    const mask = holdMask('加载中')
    if (!search) void locate()
    await Promise.race([search, delay(LONGEST_WAIT)]).finally(holdBack())
    // A search that takes longer may never end. The next tap begins another.
    search = undefined
    mask.release()
  }

  watch(now, (time) => time >= dueAt && onDue())
  onScopeDispose(() => {
    isGone = true
    lastAsked++
  })

  return { position, formatted_address, locate, whenRenewed, testPermission }
}

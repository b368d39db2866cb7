// Leads a user who has turned positions off, or has not allowed them, to the settings.
import { onScopeDispose } from 'vue'
import { device, PositionOff, systemInfo } from '@/device'
import { afterPaint } from '@/lib'
import { popup } from '@/store'

const HOW_TO_ALLOW =
  '请在手机的系统设置中允许当前应用使用位置信息，并在浏览器的网站设置中允许本网站定位，然后重试。'

export function usePositionAccess(onDeclined: () => unknown) {
  let isAsking = false
  let isGone = false
  onScopeDispose(() => (isGone = true))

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

  /** Finds out whether the user can do something about a failed search. */
  async function askAfter(error: unknown): Promise<void> {
    if (!(error instanceof PositionOff)) return testPermission()
    await offer('手机的定位服务已关闭,无法打卡,是否前往开启?', () => device.openPositionSettings?.())
  }

  return { testPermission, askAfter }
}

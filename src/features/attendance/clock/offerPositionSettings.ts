import { device, systemInfo } from '@/device'
import { popup } from '@/store'

const HOW_TO_ALLOW =
  '请在手机的系统设置中允许当前应用使用位置信息，并在浏览器的网站设置中允许本网站定位，然后重试。'

async function openAppSettings(): Promise<void> {
  if (device.openAppSettings) return device.openAppSettings()
  const answer = await popup.ask({ title: '提示', content: HOW_TO_ALLOW, showCancel: false })
  if (!answer || systemInfo.os !== 'ios') return
  // An iPhone's browser asks again only once the page is loaded anew.
  location.reload()
}

const FAULTS = {
  refused: { content: '您没有开启定位权限,无法打卡,是否前往开启权限?', confirm: openAppSettings },
  off: {
    content: '手机的定位服务已关闭，无法打卡，是否前往开启？',
    confirm: () => device.openPositionSettings?.(),
  },
}

/** Leads a user who has not allowed positions, or has turned them off, to the settings. */
export async function offerPositionSettings(onDeclined: () => unknown): Promise<void> {
  const fault = await device.findPositionFault()
  if (!fault) return
  const buttons = { confirmText: '去开启', cancelText: '不开启', cancel: onDeclined }
  await popup.ask({ title: '提示', ...FAULTS[fault], ...buttons })
}

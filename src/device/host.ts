import { settings } from '@/shell'
import { browserDevice } from './browser'
import type { Device, SystemInfo } from './types'
import { readUserAgent, type SystemEnv } from './userAgent'

/** The host's device, once `connectDevice` has run. */
export let device: Device = browserDevice

/** What the device said of itself at the start. */
export let systemInfo: SystemInfo = { os: 'other', isWrapper: false, model: 'PC', statusBarHeight: 0 }

async function loadDevice(): Promise<Device> {
  if (settings().device === 'double') {
    const { createDeviceDouble } = await import('./double')
    window.deviceDouble = createDeviceDouble(settings().doubleSystem, settings().doubleAnswers)
    return window.deviceDouble.device
  }
  // The wrapper's bridge is there before any script of the page.
  if ('Capacitor' in window) return (await import('./phone')).phoneDevice
  if (readUserAgent().isDingTalk) return (await import('./dingTalk')).dingTalkDevice
  return browserDevice
}

export async function connectDevice(): Promise<void> {
  device = await loadDevice()
  systemInfo = await device.getSystemInfo()
}

/** Where the app runs. The device names the operating system, so that the test double can claim another one. */
export function judgeSystemEnv(): SystemEnv {
  return { ...readUserAgent(), isiOS: systemInfo.os === 'ios', isAndroid: systemInfo.os === 'android' }
}

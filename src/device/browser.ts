import type { Device, Stop, SystemInfo } from './types'
import { readUserAgent } from './userAgent'

const unsupported = () => Promise.reject(new Error('当前设备不支持此功能'))
const neverHappens = (): Promise<Stop> => Promise.resolve(() => undefined)

function measureStatusBar(): number {
  return parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--safe-top')) || 0
}

function readSystem(): SystemInfo {
  const { isiOS, isAndroid } = readUserAgent()
  const shared = { isWrapper: false, statusBarHeight: measureStatusBar() }
  if (isiOS) return { ...shared, os: 'ios', model: 'iPhone' }
  if (isAndroid) return { ...shared, os: 'android', model: 'Android' }
  return { ...shared, os: 'other', model: 'PC' }
}

function choosePhoto(source: 'camera' | 'album'): Promise<File | undefined> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = 'image/*'
  if (source === 'camera') input.setAttribute('capture', 'environment')
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve(input.files?.[0]))
    input.addEventListener('cancel', () => resolve(undefined))
    input.click()
  })
}

export const browserDevice: Device = {
  getSystemInfo: () => Promise.resolve(readSystem()),
  quitApp: unsupported,
  openUrl(url) {
    window.open(url, '_blank', 'noopener,noreferrer')
    return Promise.resolve()
  },
  onBackKey: neverHappens,

  getPushClientId: () => Promise.resolve(undefined),
  onPushTap: neverHappens,
  // A tab has no launcher icon.
  setBadgeNumber: () => Promise.resolve(),
  areNotificationsEnabled: () => Promise.resolve(false),
  openNotificationSettings: unsupported,

  scanCode: unsupported,
  choosePhoto,

  getOAuthProviders: () => Promise.resolve([]),
  authorize: unsupported,

  dingTalkBridge: { quitPage: unsupported, authenticationApi: unsupported, getLoginCode: unsupported },
}

// A device that records what it is asked and does what it is told, for tests and for trying the phone's
// roads in a browser. Chosen by the setting `device: 'double'`, it is `window.deviceDouble`.
import type { Device, OAuthProvider, OutsideAccount, SystemInfo } from './types.ts'

/** What the double answers. An absent text, file or account plays a user who cancels. */
export interface DoubleAnswers {
  pushClientId?: string
  areNotificationsEnabled: boolean
  scannedText?: string
  files?: File[]
  outsideAccounts: Partial<Record<OAuthProvider, OutsideAccount>>
  /** Without one, DingTalk refuses. */
  dingTalkLoginCode?: string
}

export interface DeviceDouble {
  device: Device
  calls: { name: string; args: unknown[] }[]
  answers: DoubleAnswers
  tapPush(payload: string): void
  /** Tells whether the app took the key. */
  pressBackKey(): boolean
}

declare global {
  interface Window {
    deviceDouble?: DeviceDouble
  }
}

export function createDeviceDouble(claims: Partial<SystemInfo> = {}): DeviceDouble {
  const system: SystemInfo = {
    os: 'android',
    isWrapper: true,
    model: 'Double',
    statusBarHeight: 0,
    ...claims,
  }
  const calls: DeviceDouble['calls'] = []
  const answers: DoubleAnswers = {
    pushClientId: system.isWrapper ? 'double-client' : undefined,
    areNotificationsEnabled: true,
    outsideAccounts: {},
  }
  const pushListeners = new Set<(payload: string) => void>()
  const backListeners = new Set<() => boolean>()

  function recorded<Args extends unknown[], Answer>(name: string, answer: (...args: Args) => Answer) {
    return (...args: Args) => {
      calls.push({ name, args })
      return Promise.resolve().then(() => answer(...args))
    }
  }
  const done = (name: string) => recorded<unknown[], undefined>(name, () => undefined)

  function subscribeTo<Listener>(listeners: Set<Listener>) {
    return (listener: Listener) => {
      listeners.add(listener)
      return Promise.resolve(() => void listeners.delete(listener))
    }
  }

  function listProviders(): OAuthProvider[] {
    if (!system.isWrapper) return []
    return system.os === 'ios' ? ['apple', 'weixin', 'qq'] : ['weixin', 'qq']
  }

  const device: Device = {
    getSystemInfo: recorded('getSystemInfo', () => system),
    getDeviceId: recorded('getDeviceId', () => 'double-device'),
    quitApp: done('quitApp'),
    openUrl: done('openUrl'),
    onBackKey: subscribeTo(backListeners),
    getPushClientId: recorded('getPushClientId', () => answers.pushClientId),
    onPushTap: subscribeTo(pushListeners),
    setBadgeNumber: done('setBadgeNumber'),
    areNotificationsEnabled: recorded('areNotificationsEnabled', () => answers.areNotificationsEnabled),
    openNotificationSettings: done('openNotificationSettings'),
    scanCode: recorded('scanCode', () => answers.scannedText),
    chooseFiles: recorded('chooseFiles', () => answers.files ?? []),
    getOAuthProviders: recorded('getOAuthProviders', listProviders),
    authorize: recorded('authorize', (provider: OAuthProvider) => answers.outsideAccounts[provider]),
    dingTalkBridge: {
      quitPage: done('quitPage'),
      authenticationApi: done('authenticationApi'),
      getLoginCode: recorded('getLoginCode', () => {
        if (!answers.dingTalkLoginCode) throw new Error('DingTalk refused')
        return answers.dingTalkLoginCode
      }),
    },
  }

  return {
    device,
    calls,
    answers,
    tapPush: (payload) => pushListeners.forEach((listener) => listener(payload)),
    pressBackKey: () => [...backListeners].some((listener) => listener()),
  }
}

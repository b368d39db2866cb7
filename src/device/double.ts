// Stands in for a phone, in tests and when a developer tries phone functions in a browser. It records every call and
// gives the answers that it was told. The setting `device: 'double'` puts it at `window.deviceDouble`.
import type {
  AuthPanelAnswer,
  Contact,
  Device,
  OAuthProvider,
  OutsideUserInfo,
  PaymentProvider,
  Position,
  PushTap,
  SystemInfo,
} from './types.ts'

/** What the double answers. An absent text, file or account plays a user who cancels. */
export interface DoubleAnswers {
  pushClientId?: string
  /** The notification whose tap has started the app. */
  startingPush?: PushTap
  areNotificationsEnabled: boolean
  scannedText?: string
  files?: File[]
  /** Without it, the user refuses. */
  contacts?: Contact[]
  isPositionAllowed: boolean
  /** Without one, the device cannot find out where it is. */
  position?: Position
  payment: 'paid' | 'cancelled' | 'failed'
  /** With `errMsg` the authorisation fails; without `userInfo` the step after it does. */
  outsideAccounts: Partial<
    Record<OAuthProvider, { code?: string; userInfo?: OutsideUserInfo; errMsg?: string }>
  >
  dingTalkVersion: string
  /** Without it, the panel fails. */
  dingTalkPanel: AuthPanelAnswer | null
  /** Without one, DingTalk refuses. */
  dingTalkLoginCode: string
  /** DingTalk never hands out its code. */
  isDingTalkSilent?: boolean
}

/** The local service knows the DingTalk account; the others are bound to nobody yet. */
const DEMO_ANSWERS = {
  outsideAccounts: {
    weixin: { code: 'double', userInfo: { openId: 'demo-wechat', nickName: '工地老赵', gender: 1 } },
    qq: { code: 'double', userInfo: { openId: 'demo-qq', nickName: '铁柱', gender_type: 1 } },
    apple: { userInfo: { openId: 'demo-apple', fullName: { givenName: '铁柱' }, identityToken: 'double' } },
  },
  contacts: [
    { name: '陈师傅', phones: ['137 0000 1001'] },
    { name: '李工', phones: ['13700001002', '057188880002'] },
    { name: '王队长', phones: ['13700001003'] },
    { name: '123 材料行', phones: ['13700001004'] },
    { name: '没有号码', phones: [] },
  ],
  dingTalkVersion: '8.0.0',
  dingTalkPanel: { status: 'ok', result: { authCode: 'double' } },
  dingTalkLoginCode: 'demo-ding',
} satisfies Partial<DoubleAnswers>

function refuse(errMsg: string): never {
  throw new Error(errMsg)
}

interface DeviceDouble {
  device: Device
  calls: { name: string; args: unknown[] }[]
  answers: DoubleAnswers
  tapPush(tap: PushTap): void
  pressBackKey(): void
}

declare global {
  interface Window {
    deviceDouble?: DeviceDouble
  }
}

export function createDeviceDouble(
  claims: Partial<SystemInfo> = {},
  told: Partial<DoubleAnswers> = {},
): DeviceDouble {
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
    isPositionAllowed: true,
    payment: 'paid',
    ...structuredClone(DEMO_ANSWERS),
    ...told,
  }
  let tapPush: DeviceDouble['tapPush'] = () => undefined
  let pressBackKey: DeviceDouble['pressBackKey'] = () => undefined

  function recorded<Args extends unknown[], Answer>(
    name: string,
    answer: (...args: Args) => Answer | Promise<Answer>,
  ) {
    return (...args: Args) => {
      calls.push({ name, args })
      return Promise.resolve().then(() => answer(...args))
    }
  }
  const done = (name: string) => recorded<unknown[], undefined>(name, () => undefined)

  function listProviders(): OAuthProvider[] {
    if (!system.isWrapper) return []
    return system.os === 'ios' ? ['apple', 'weixin', 'qq'] : ['weixin', 'qq']
  }

  /** A provider reports a payment to the address that the order names. */
  async function pay(_provider: PaymentProvider, order: unknown): Promise<boolean> {
    if (answers.payment === 'failed') refuse('The payment failed')
    if (answers.payment === 'cancelled') return false
    return (await fetch((order as { notify_url: string }).notify_url, { method: 'POST' })).ok
  }

  const device: Device = {
    getSystemInfo: recorded('getSystemInfo', () => system),
    getDeviceId: recorded('getDeviceId', () => 'double-device'),
    quitApp: done('quitApp'),
    openUrl: done('openUrl'),
    onBackKey(listener) {
      pressBackKey = listener
      return Promise.resolve()
    },
    getPushClientId: recorded('getPushClientId', () => answers.pushClientId),
    onPushTap(listener) {
      if (answers.startingPush) listener(answers.startingPush)
      tapPush = listener
      return Promise.resolve()
    },
    setBadgeNumber: done('setBadgeNumber'),
    areNotificationsEnabled: recorded('areNotificationsEnabled', () => answers.areNotificationsEnabled),
    openNotificationSettings: done('openNotificationSettings'),
    openAppSettings: done('openAppSettings'),
    scanCode: recorded('scanCode', () => answers.scannedText),
    chooseFiles: recorded('chooseFiles', () => answers.files ?? []),
    savePicture: done('savePicture'),
    getAddressBook: recorded('getAddressBook', () => answers.contacts),
    writeSms: done('writeSms'),
    share: done('share'),
    copyText: done('copyText'),
    getPosition: recorded('getPosition', () => answers.position ?? refuse('No position')),
    findPositionFault: recorded('findPositionFault', () =>
      answers.isPositionAllowed ? undefined : 'refused',
    ),
    vibrateLong: done('vibrateLong'),
    pay: system.isWrapper && system.os === 'android' ? recorded('pay', pay) : undefined,
    async openWebPage(url, referer) {
      const address = await url
      if (address) calls.push({ name: 'openWebPage', args: [address, referer] })
    },
    getOAuthProviders: recorded('getOAuthProviders', listProviders),
    authorize: recorded('authorize', (provider: OAuthProvider) => {
      const account = answers.outsideAccounts[provider]
      return account?.errMsg ? refuse(account.errMsg) : account && { code: account.code }
    }),
    getOutsideUserInfo: recorded(
      'getOutsideUserInfo',
      (provider: OAuthProvider) => answers.outsideAccounts[provider]?.userInfo ?? refuse(''),
    ),
    dingTalkBridge: {
      quitPage: done('quitPage'),
      authenticationApi: done('authenticationApi'),
      getClientVersion: recorded('getClientVersion', () => answers.dingTalkVersion),
      openAuthPanel: recorded('openAuthPanel', () => answers.dingTalkPanel ?? refuse('The panel failed')),
      getLoginCode: recorded('getLoginCode', () => {
        if (answers.isDingTalkSilent) return new Promise<string>(() => undefined)
        return answers.dingTalkLoginCode || refuse('DingTalk refused')
      }),
      packagePurchase: done('packagePurchase'),
    },
  }

  return {
    device,
    calls,
    answers,
    tapPush: (tap) => tapPush(tap),
    pressBackKey: () => pressBackKey(),
  }
}

export interface SystemInfo {
  os: 'ios' | 'android' | 'other'
  /** The app runs inside its native wrapper, not in a browser or DingTalk. */
  isWrapper: boolean
  /** "PC" on a desktop. */
  model: string
  /** In px. */
  statusBarHeight: number
}

export type PaymentProvider = 'wxpay' | 'alipay'

export type OAuthProvider = 'qq' | 'weixin' | 'apple'

/** In the provider's own field names. */
export type OutsideUserInfo = Record<string, unknown>

export interface AuthPanelAnswer {
  /** "ok" when the user has agreed. */
  status: string
  result?: { authCode?: string }
}

export interface FileChoice {
  /** The chooser may still hand over files of another kind, unless it was asked for pictures or videos. */
  kind: 'picture' | 'video' | 'document' | 'any'
  source?: 'camera' | 'album'
  count: number
}

export interface Contact {
  name: string
  phones: string[]
}

/** A text, or a card that leads to `url`. */
export interface Share {
  title: string
  text?: string
  url?: string
}

interface DingTalkBridge {
  /** Leaves the micro-app. */
  quitPage(): Promise<void>
  /** Readies DingTalk's client interface for an organisation. */
  authenticationApi(corpId: string): Promise<void>
  getClientVersion(): Promise<string>
  /** Asks the user to let the service read their contact data. */
  openAuthPanel(clientId: string): Promise<AuthPanelAnswer>
  /** A one-time code that the server exchanges for a session. */
  getLoginCode(corpId: string): Promise<string>
  /** Buys in DingTalk's marketplace, at the address that the server has named. */
  packagePurchase(url: string): Promise<void>
}

/** In degrees of GCJ-02, the system of Chinese maps, which lies some hundred metres off the satellites' own. */
export interface Position {
  latitude: number
  longitude: number
}

/** The app may not use positions, or they are off for all apps. `openPositionSettings` leads to the switch for all. */
export type PositionFault = 'refused' | 'off'

/** A tapped notification. */
export interface PushTap {
  /** JSON text, or a record. */
  payload: unknown
  title?: string
}

/** The user does not let the app use something. Only the system's settings can change that. */
export class AccessRefused extends Error {}

/** A picture that was to be saved could not be downloaded. */
export class NotFetched extends Error {}

/**
 * What the app asks of its host: a browser, DingTalk or the native wrapper. Every answer is a promise, because the wrapper
 * answers over a bridge. A call that the host cannot serve is rejected; a call that the user cancels gives nothing.
 */
export interface Device {
  getSystemInfo(): Promise<SystemInfo>
  /** The same at every start on this device. */
  getDeviceId(): Promise<string>
  quitApp(): Promise<void>
  /** Opens a web, phone or app store address outside the app. */
  openUrl(url: string): Promise<void>
  /** A back key that does not go through the browser's history. */
  onBackKey(listener: () => void): Promise<void>

  /** Nothing where the host has no push service. */
  getPushClientId(): Promise<string | undefined>
  /** The tap that started the app is reported too. */
  onPushTap(listener: (tap: PushTap) => void): Promise<void>
  setBadgeNumber(count: number): Promise<void>
  areNotificationsEnabled(): Promise<boolean>
  openNotificationSettings(): Promise<void>
  /** The system's page with the permissions of this app. Absent where the host cannot open it. */
  openAppSettings?: () => Promise<void>
  openPositionSettings?: () => Promise<void>

  /** Absent where the host has no scanner. `CodeScanner` serves both cases. */
  scanCode?: () => Promise<string | undefined>
  /** A browser's chooser knows no count but one and many, so the caller enforces its limit. */
  chooseFiles(choice: FileChoice): Promise<File[]>
  /** Saves into the album, or wherever the host keeps downloads. May reject with `AccessRefused` or `NotFetched`. */
  savePicture(url: string): Promise<void>

  /** All contacts, or those whom the user picks in the host's own chooser. Nothing when the user refuses. */
  getAddressBook(): Promise<Contact[] | undefined>
  /** Opens one message to all these numbers, which the user sends. */
  writeSms(numbers: string[], text: string): Promise<void>
  share(share: Share): Promise<void>
  copyText(text: string): Promise<void>
  /** Some phones never answer. Use `findPosition`, which gives up then. */
  getPosition(): Promise<Position>
  /** What the user can do something about, if the position was not found: the permission, or the phone's own switch. */
  findPositionFault(): Promise<PositionFault | undefined>
  vibrateLong(): Promise<void>

  /** Pays an order, as the server wrote it for the provider. Tells whether it was paid. Absent where the host cannot pay. */
  pay?: (provider: PaymentProvider, order: unknown) => Promise<boolean>
  /**
   * Opens a web page outside the app. Its address may still be on the way; an empty address opens nothing. Call this within
   * the tap, because a browser opens no tab later. For a payment page that asks for a `referer`, the wrapper sends it from a
   * hidden page, and gives the function that closes that page. A browser always sends the app's own address.
   */
  openWebPage(url: Promise<string>, referer?: string): Promise<(() => void) | undefined>

  getOAuthProviders(): Promise<OAuthProvider[]>
  authorize(provider: OAuthProvider): Promise<{ code?: string } | undefined>
  /** Of the account that has just been authorised. */
  getOutsideUserInfo(provider: OAuthProvider): Promise<OutsideUserInfo>

  dingTalkBridge: DingTalkBridge
}

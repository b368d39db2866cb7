import { MINUTE, SECOND, uuid } from '@/lib'
import { appEnv, settings, showToast, storage } from '@/shell'
import { NotFetched } from './types'
import type { Contact, Device, FileChoice, Position, PositionFault, Share, SystemInfo } from './types'
import { readUserAgent } from './userAgent'

declare module '@/shell' {
  interface StorageTable {
    deviceId: string
  }
}

/** A phone that has nothing but satellites needs up to half a minute, and would begin anew with each search. */
export const LONGEST_SEARCH = 30 * SECOND
export const POSITION_OPTIONS = { enableHighAccuracy: true, timeout: LONGEST_SEARCH }
export const LONG_VIBRATION = 400

const ACCEPTED_TYPES = { picture: 'image/*', video: 'video/*', document: '', any: '' }

const unsupported = () => Promise.reject(new Error('当前设备不支持此功能'))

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

function getDeviceId(): Promise<string> {
  const id = storage.get('deviceId') ?? uuid()
  storage.set('deviceId', id)
  return Promise.resolve(id)
}

/** Older engines say nothing when the user cancels. Such a choice ends when the next one begins. */
let endOpenChoice: (() => void) | undefined

/** A phone whose storage is full may give an empty photo or one that has gone, and a cloud drive a file that it has not fetched. */
const isReadable = (file: File) =>
  file
    .slice(0, 1)
    .text()
    .then(Boolean, () => false)

async function chooseFiles({ kind, source, count }: FileChoice): Promise<File[]> {
  endOpenChoice?.()
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept: ACCEPTED_TYPES[kind], multiple: count > 1, hidden: true })
  if (source === 'camera') input.setAttribute('capture', 'environment')
  // Safari forgets an input that is not in the document while the camera is open.
  document.body.append(input)
  const chosen = await new Promise<File[]>((resolve) => {
    function end() {
      endOpenChoice = undefined
      input.remove()
      resolve([...(input.files ?? [])])
    }
    endOpenChoice = end
    input.addEventListener('change', end)
    input.addEventListener('cancel', end)
    input.click()
  })
  const areReadable = await Promise.all(chosen.map(isReadable))
  const files = chosen.filter((_, index) => areReadable[index])
  if (files.length < chosen.length) showToast('文件无法读取，请重新拍摄或选择')
  return files
}

/** A link downloads only from its own origin, so the picture is fetched first. */
async function savePicture(url: string): Promise<void> {
  const response = await fetch(url).catch(() => undefined)
  if (!response?.ok) throw new NotFetched()
  const href = URL.createObjectURL(await response.blob())
  Object.assign(document.createElement('a'), { href, download: url.split('/').at(-1) }).click()
  setTimeout(() => URL.revokeObjectURL(href), MINUTE)
}

declare global {
  interface Navigator {
    /** Only Chrome on Android has it, over https. */
    contacts?: { select(fields: string[], options: object): Promise<{ name?: string[]; tel?: string[] }[]> }
  }
}

async function getAddressBook(): Promise<Contact[]> {
  if (!navigator.contacts) return unsupported()
  const picked = await navigator.contacts.select(['name', 'tel'], { multiple: true })
  return picked.map(({ name = [], tel = [] }) => ({ name: name[0] ?? '', phones: tel }))
}

/** One message to several numbers. The two systems write that differently. */
export function smsAddress(numbers: string[], text: string, isiOS: boolean): string {
  const [to, body] = [numbers.join(','), encodeURIComponent(text)]
  return isiOS ? `sms:/open?addresses=${to}&body=${body}` : `sms:${to}?body=${body}`
}

async function share(data: Share): Promise<void> {
  // Firefox and plain http have no share sheet, whatever the types say.
  if (!('share' in navigator)) return unsupported()
  await navigator.share(data).catch((error: unknown) => {
    if (!(error instanceof DOMException && error.name === 'AbortError')) throw error
  })
}

/** Over plain http, and in the browsers of some apps, a page can only copy a text that is selected. */
async function copyText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text)
    return
  } catch {
    // Absent or refused.
  }
  const area = document.createElement('textarea')
  area.value = text
  area.readOnly = true
  document.body.append(area)
  area.select()
  // eslint-disable-next-line @typescript-eslint/no-deprecated
  const isCopied = document.execCommand('copy')
  area.remove()
  if (!isCopied) await unsupported()
}

async function openWebPage(url: Promise<string>): Promise<undefined> {
  // In a web view without tabs, the page takes the app's place. Back leads to the app again.
  const tab = window.open('', '_blank')
  if (tab) {
    tab.opener = null
    tab.document.title = tab.document.body.textContent = '正在打开…'
  }
  let address = ''
  try {
    address = await url
  } finally {
    if (!address) tab?.close()
  }
  if (address) (tab ?? window).location.href = address
}

/**
 * A developer's machine has no position over plain http, or one far from the demonstration's sites. With real servers, nobody
 * may seem to be elsewhere, whatever else is left in `settings.js`.
 */
const demoPosition = () => (appEnv().APP_API.startsWith('/service/') ? settings().demoPosition : undefined)

/** The `permissions` may say that the browser would ask: on an iPhone, and where it has no such right itself. */
let isPositionRefused = false

async function findPositionFault(): Promise<PositionFault | undefined> {
  if (isPositionRefused || !('geolocation' in navigator) || !window.isSecureContext) return 'refused'
  // Older Safaris cannot tell.
  if (!('permissions' in navigator)) return undefined
  const { state } = await navigator.permissions.query({ name: 'geolocation' })
  return state === 'denied' ? 'refused' : undefined
}

/** Satellites give WGS-84 coordinates, and the app works with GCJ-02. */
export async function fromSatellites(answer: Promise<{ coords: Position }>): Promise<Position> {
  const [{ default: gcoord }, { coords }] = await Promise.all([import('gcoord'), answer])
  const at: [number, number] = [coords.longitude, coords.latitude]
  const [longitude, latitude] = gcoord.transform(at, gcoord.WGS84, gcoord.GCJ02)
  return { latitude, longitude }
}

async function locate(): Promise<GeolocationPosition> {
  try {
    return await new Promise((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(resolve, reject, POSITION_OPTIONS),
    )
  } catch (error) {
    const { code } = error as GeolocationPositionError
    isPositionRefused = code === GeolocationPositionError.PERMISSION_DENIED
    throw error
  }
}

export const browserDevice: Device = {
  getSystemInfo: () => Promise.resolve(readSystem()),
  getDeviceId,
  quitApp: unsupported,
  openUrl(url) {
    // A phone call that opens in a new tab would leave an empty tab behind.
    window.open(url, url.startsWith('tel:') ? '_self' : '_blank', 'noopener,noreferrer')
    return Promise.resolve()
  },
  onBackKey: () => Promise.resolve(),

  getPushClientId: () => Promise.resolve(undefined),
  onPushTap: () => Promise.resolve(),
  // A tab has no launcher icon.
  setBadgeNumber: () => Promise.resolve(),
  areNotificationsEnabled: () => Promise.resolve(false),
  openNotificationSettings: unsupported,

  chooseFiles,
  savePicture,

  getAddressBook,
  writeSms(numbers, text) {
    window.open(smsAddress(numbers, text, readUserAgent().isiOS), '_self')
    return Promise.resolve()
  },
  share,
  copyText,
  getPosition: async () => demoPosition() ?? fromSatellites(locate()),
  findPositionFault,
  vibrateLong() {
    // Safari has no such function.
    if ('vibrate' in navigator) navigator.vibrate(LONG_VIBRATION)
    return Promise.resolve()
  },

  openWebPage,

  getOAuthProviders: () => Promise.resolve([]),
  authorize: unsupported,
  getOutsideUserInfo: unsupported,

  dingTalkBridge: {
    quitPage: unsupported,
    authenticationApi: unsupported,
    getClientVersion: unsupported,
    openAuthPanel: unsupported,
    getLoginCode: unsupported,
    packagePurchase: unsupported,
  },
}

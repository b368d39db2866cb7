// The app in its native wrapper, on Android and iPhones. Each call crosses the wrapper's bridge to a plugin.
import { AppLauncher } from '@capacitor/app-launcher'
import { App } from '@capacitor/app'
import { Contacts } from '@capacitor-community/contacts'
import { Media } from '@capacitor-community/media'
import { Capacitor } from '@capacitor/core'
import { Geolocation } from '@capacitor/geolocation'
import { Haptics } from '@capacitor/haptics'
import { DefaultWebViewOptions, InAppBrowser } from '@capacitor/inappbrowser'
import { Share } from '@capacitor/share'
import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings'
import { showActionSheet, showToast } from '@/shell'
import { browserDevice, fromSatellites, LONG_VIBRATION, POSITION_OPTIONS, smsAddress } from './browser'
import { AccessRefused, type Device, type FileChoice, type Position } from './types'

const ALBUM = 'Quenvoro'
const PAY_PAGE = { ...DefaultWebViewOptions, showURL: false, closeButtonText: '关闭' }
const isAndroid = Capacitor.getPlatform() === 'android'

async function openUrl(address: string): Promise<void> {
  // iPhones refuse an address with Chinese letters or spaces.
  const url = new URL(address).href.replaceAll(' ', '%20')
  const { completed } = await AppLauncher.openUrl({ url })
  if (!completed) showToast('手机上没有可以打开它的应用，请安装后重试')
}

/** Android's web view offers either the camera or the files, never both, so the user is asked first. */
async function chooseFiles(choice: FileChoice): Promise<File[]> {
  const canBePhoto = choice.kind === 'picture' || choice.kind === 'any'
  if (!isAndroid || choice.source || !canBePhoto) return browserDevice.chooseFiles(choice)
  const item = await showActionSheet(['拍照', '选择文件'])
  if (item === undefined) return []
  return browserDevice.chooseFiles(item === 0 ? { kind: 'picture', source: 'camera', count: 1 } : choice)
}

/** Android saves into a folder only, and refuses to make one that is there. */
async function findAlbum(): Promise<string | undefined> {
  if (!isAndroid) return undefined
  await Media.createAlbum({ name: ALBUM }).catch(() => undefined)
  return `${(await Media.getAlbumsPath()).path}/${ALBUM}`
}

async function savePicture(path: string): Promise<void> {
  try {
    await Media.savePhoto({ path, albumIdentifier: await findAlbum() })
  } catch (error) {
    throw (error as { code?: string }).code === 'accessDenied' ? new AccessRefused() : error
  }
}

/** WeChat's payment page knows the service by its `Referer`, which no browser sends. The page then opens WeChat. */
async function openPayPage(address: Promise<string>, referer?: string): Promise<void> {
  const url = await address
  if (!url) return
  if (referer === undefined) return openUrl(url)
  const customHeaders = { Referer: referer }
  await InAppBrowser.openInWebView({ url, customHeaders, options: PAY_PAGE })
}

/** Android takes one question at a time, so whoever comes second gets the same answer. */
let mayLocate: Promise<boolean> | undefined

function askForPosition(): Promise<boolean> {
  mayLocate ??= Geolocation.requestPermissions({ permissions: ['location'] }).then(
    ({ location }) => location === 'granted',
    // The phone's own switch is off. Android offers to turn it on when it is asked where it is.
    () => isAndroid,
  )
  return mayLocate
}

// Only in the system's settings can the user change the answer.
document.addEventListener('visibilitychange', () => (mayLocate = undefined))

async function locate(): Promise<{ coords: Position }> {
  if (!(await askForPosition())) throw new AccessRefused()
  return Geolocation.getCurrentPosition(POSITION_OPTIONS)
}

export const phoneDevice: Device = {
  ...browserDevice,

  async getSystemInfo() {
    const system = await browserDevice.getSystemInfo()
    return { ...system, os: isAndroid ? 'android' : 'ios', isWrapper: true }
  },
  quitApp: () => App.exitApp(),
  openUrl,
  async onBackKey(listener) {
    const handle = await App.addListener('backButton', () => void listener())
    return () => void handle.remove()
  },

  async openAppSettings() {
    await NativeSettings.open({
      optionAndroid: AndroidSettings.ApplicationDetails,
      optionIOS: IOSSettings.App,
    })
  },

  chooseFiles,
  savePicture,

  async getAddressBook() {
    const { contacts: permission } = await Contacts.requestPermissions()
    if (permission !== 'granted' && permission !== 'limited') return undefined
    const { contacts } = await Contacts.getContacts({ projection: { name: true, phones: true } })
    return contacts.map(({ name, phones = [] }) => ({
      name: name?.display ?? '',
      phones: phones.flatMap(({ number }) => number ?? []),
    }))
  },
  writeSms: (numbers, text) => openUrl(smsAddress(numbers, text, !isAndroid)),
  async share(content) {
    await Share.share(content).catch((error: unknown) => {
      if (!(error instanceof Error && error.message === 'Share canceled')) throw error
    })
  },
  isPositionAllowed: askForPosition,
  getPosition: () => fromSatellites(locate()),
  vibrateLong: () => Haptics.vibrate({ duration: LONG_VIBRATION }),
  openPayPage,
}

// The app in its native wrapper, on Android and iPhones. Each call crosses the wrapper's bridge to a plugin.
import { AppLauncher } from '@capacitor/app-launcher'
import { App } from '@capacitor/app'
import { Contacts } from '@capacitor-community/contacts'
import { Media } from '@capacitor-community/media'
import { Capacitor } from '@capacitor/core'
import { Geolocation } from '@capacitor/geolocation'
import { Haptics } from '@capacitor/haptics'
import { Share } from '@capacitor/share'
import { InAppBrowser } from '@capgo/capacitor-inappbrowser'
import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings'
import { SECOND } from '@/lib'
import { showActionSheet, showToast } from '@/shell'
import { browserDevice, fromSatellites, LONG_VIBRATION, POSITION_OPTIONS, smsAddress } from './browser'
import { AccessRefused, type Device, type FileChoice, type Position } from './types'

const ALBUM = 'Quenvoro'
const isAndroid = Capacitor.getPlatform() === 'android'

/** iPhones refuse an address with Chinese letters or spaces. */
const encoded = (address: string) => new URL(address).href.replaceAll(' ', '%20')

const tellNoApp = () => showToast('手机上没有相应的应用，请安装后重试')

async function openUrl(address: string): Promise<void> {
  const { completed } = await AppLauncher.openUrl({ url: encoded(address) })
  if (!completed) tellNoApp()
}

async function openAppSettings(): Promise<void> {
  await NativeSettings.open({
    optionAndroid: AndroidSettings.ApplicationDetails,
    optionIOS: IOSSettings.App,
  })
}

/** Any plugin that asks for the camera tells whether the app may use it. */
const cameraUser = InAppBrowser as unknown as { checkPermissions(): Promise<{ camera: PermissionState }> }

/** Without the right to use the camera, Android's web view opens nothing, as if the user had cancelled. */
async function offerCamera(): Promise<void> {
  if ((await cameraUser.checkPermissions()).camera === 'granted') return
  const item = await showActionSheet(['去开启'], { title: '您没有开启相机权限，无法拍照' })
  if (item === 0) await openAppSettings()
}

/** Android's web view offers either the camera or the files, never both, so the user is asked first. */
async function chooseFiles(choice: FileChoice): Promise<File[]> {
  const canBePhoto = choice.kind === 'picture' || choice.kind === 'any'
  if (isAndroid && !choice.source && canBePhoto) {
    const item = await showActionSheet(['拍照', '选择文件'])
    if (item === undefined) return []
    if (item === 0) return chooseFiles({ kind: 'picture', source: 'camera', count: 1 })
  }
  const files = await browserDevice.chooseFiles(choice)
  if (isAndroid && choice.source === 'camera' && files.length === 0) await offerCamera()
  return files
}

/** Android saves pictures into an album only, and refuses to create an album that exists. */
async function findAlbum(): Promise<string | undefined> {
  if (!isAndroid) return undefined
  await Media.createAlbum({ name: ALBUM }).catch(() => undefined)
  return `${(await Media.getAlbumsPath()).path}/${ALBUM}`
}

async function savePicture(address: string): Promise<void> {
  try {
    await Media.savePhoto({ path: encoded(address), albumIdentifier: await findAlbum() })
  } catch (error) {
    throw (error as { code?: string }).code === 'accessDenied' ? new AccessRefused() : error
  }
}

/** WeChat's payment page asks for a `Referer` that only a hidden web view can send. That page then opens WeChat. */
async function openWebPage(address: Promise<string>, referer?: string): Promise<(() => void) | undefined> {
  const url = await address
  if (!url) return undefined
  if (referer === undefined) {
    await openUrl(url)
    return undefined
  }
  const headers = { Referer: referer }
  const { id } = await InAppBrowser.openWebView({ url: encoded(url), headers, hidden: true })
  return () => void InAppBrowser.close({ id })
}

// On a phone without WeChat, the hidden page shows an error that the user cannot see.
void InAppBrowser.addListener('customSchemeIntercepted', ({ opened }) => opened || tellNoApp())

/** Android asks the user one question at a time, so a second caller shares the answer to the first question. */
let mayLocate: Promise<'granted' | 'refused' | 'off'> | undefined

function askForPosition() {
  mayLocate ??= Geolocation.requestPermissions({ permissions: ['location'] }).then(
    ({ location }) => (location === 'granted' ? 'granted' : 'refused'),
    // The request fails while the phone's own switch for positions is off.
    () => (isAndroid ? 'off' : 'refused'),
  )
  return mayLocate
}

async function locate(): Promise<{ coords: Position }> {
  const answer = await askForPosition()
  if (answer === 'refused') throw new AccessRefused()
  try {
    // With the switch off, only Google's services can answer: they offer to turn it on, and are quick.
    const timeout = answer === 'off' ? 10 * SECOND : POSITION_OPTIONS.timeout
    return await Geolocation.getCurrentPosition({ ...POSITION_OPTIONS, timeout })
  } catch (error) {
    // The user can move the switch without leaving the app, so the old answer may be wrong.
    mayLocate = undefined
    throw error
  }
}

async function findPositionFault() {
  const answer = await askForPosition()
  return answer === 'granted' ? undefined : answer
}

// While the app was hidden, the user may have changed the permission in the system's settings.
document.addEventListener('visibilitychange', () => (mayLocate = undefined))

export const phoneDevice: Device = {
  ...browserDevice,

  async getSystemInfo() {
    const system = await browserDevice.getSystemInfo()
    return { ...system, os: isAndroid ? 'android' : 'ios', isWrapper: true }
  },
  quitApp: () => App.exitApp(),
  openUrl,
  async onBackKey(listener) {
    await App.addListener('backButton', listener)
  },

  openAppSettings,

  async openPositionSettings() {
    await NativeSettings.openAndroid({ option: AndroidSettings.Location })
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
  getPosition: () => fromSatellites(locate()),
  findPositionFault,
  vibrateLong: () => Haptics.vibrate({ duration: LONG_VIBRATION }),
  openWebPage,
}

import 'dingtalk-jsapi/entry/union'
import { openAuthMiniApp } from 'dingtalk-design-libs/biz/openAuthMiniApp'
import { get$ as getLocation } from 'dingtalk-jsapi/api/device/geolocation/get'
import { vibrate$ as vibrate } from 'dingtalk-jsapi/api/device/notification/vibrate'
import { close$ as close } from 'dingtalk-jsapi/api/biz/navigation/close'
import { openLink$ as openLink } from 'dingtalk-jsapi/api/biz/util/openLink'
import { setData$ as setClipboard } from 'dingtalk-jsapi/api/biz/clipboardData/setData'
import { saveImage$ as saveImage } from 'dingtalk-jsapi/api/biz/util/saveImage'
import { scan$ as scan } from 'dingtalk-jsapi/api/biz/util/scan'
import { share$ as share } from 'dingtalk-jsapi/api/biz/util/share'
import { requestAuthCode$ as requestAuthCode } from 'dingtalk-jsapi/api/runtime/permission/requestAuthCode'
import core from 'dingtalk-jsapi/core'
import { browserDevice, LONG_VIBRATION } from './browser'
import type { AuthPanelAnswer, Device, Position, Share } from './types'

async function quitPage(): Promise<void> {
  await close({})
}

/** DingTalk's web view cannot download, so DingTalk itself saves the picture. */
async function dingtalkSaveFile(url: string): Promise<void> {
  await saveImage({ image: url })
}

async function dingtalkShare({ title, text = title, url = '' }: Share): Promise<void> {
  await share({ type: 0, url, title, content: text, image: '' })
}

/** DingTalk gives GCJ-02 positions already. Its cache could hold the place where the user was two minutes ago. */
async function getPosition(): Promise<Position> {
  const question = { targetAccuracy: 200, coordinate: 1, withReGeocode: false, useCache: false }
  const { latitude, longitude } = await getLocation(question)
  return { latitude, longitude }
}

function openAuthPanel(clientId: string): Promise<AuthPanelAnswer> {
  const scopes = { rpcScope: 'Contact.User.Read', fieldScope: 'Contact.User.mobile' }
  return openAuthMiniApp({
    panelHeight: 'percent45',
    path: 'pages/home/home',
    extraData: { clientId, ...scopes, type: 0, ext: '{}', from: 'micro' },
  }) as Promise<AuthPanelAnswer>
}

async function openInside(url: string): Promise<void> {
  await openLink({ url })
}

export const dingTalkDevice: Device = {
  ...browserDevice,

  quitApp: quitPage,
  savePicture: dingtalkSaveFile,

  getPosition,
  // DingTalk asks the user by itself, and does not tell the answer.
  findPositionFault: () => Promise.resolve(undefined),
  async vibrateLong() {
    await vibrate({ duration: LONG_VIBRATION })
  },

  openUrl: (url) => (url.startsWith('tel:') ? browserDevice.openUrl(url) : openInside(url)),
  async openWebPage(url) {
    const address = await url
    if (address) await openInside(address)
  },

  onBackKey(listener) {
    document.addEventListener('backbutton', (event) => {
      listener()
      event.preventDefault()
    })
    return Promise.resolve()
  },

  async scanCode() {
    const { text } = (await scan({ type: 'all' })) as { text?: string }
    return text
  },

  share: dingtalkShare,
  async copyText(text) {
    await setClipboard({ text })
  },

  dingTalkBridge: {
    quitPage,
    // None of the calls above needs a signed configuration: they are open once the client is ready.
    authenticationApi: () => new Promise((resolve) => core.ready(resolve)),
    getClientVersion: () => Promise.resolve(core.env.version ?? ''),
    openAuthPanel,
    getLoginCode: async (corpId) => (await requestAuthCode({ corpId })).code,
    packagePurchase: openInside,
  },
}

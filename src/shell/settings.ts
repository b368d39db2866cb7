import type { DoubleAnswers } from '@/device/double'
import type { Position } from '@/device/types'

export const APP_VERSION = { name: '1.3.6', code: 136 }

export interface AppEnv {
  APP_API: string
  APP_MS: string
  APP_WSS: string
  APP_OSS: string
  APP_APPLICATION: string
  APP_OTHER: string
  APP_ADMIN: string
  APP_ENV: string
}

/** The bucket that pictures and files go to. Its keys are temporary and come from the server. */
export interface OssConfig {
  bucket: string
  uploadImageUrl: string
  /** How many hours an upload's policy lives. */
  timeout?: number
  /** The largest file, in bytes. */
  maxSize?: number
}

/** It finds addresses, and draws the maps. */
export interface MapService {
  url: string
  key: string
  /** The address of a tile, with {x}, {y} and {z}. Its maps must be GCJ-02 ones. */
  tiles: string
}

/** The contents of `settings.js`, which is served beside the app. */
export interface Settings {
  appEnv: Readonly<AppEnv>
  ossConfig: Readonly<OssConfig>
  /** Where the app is on the web; empty means here. */
  webEditionUrl?: string
  versionRecordsUrl?: string
  /** The storage's page that shows a document, given as `url`. Empty: the server's address is opened as it is. */
  documentPreviewUrl?: string
  /** The address of a former picture host, which is cut off the pictures of a flow node's people. */
  formerPictureHost?: string
  /** The suite that DingTalk's authorisation panel asks for. */
  dingTalkClientId?: string
  /** Shown until the server's texts have been fetched. */
  servicePhone?: string
  /** DingTalk's page for a conversation with the service: its address, and how it knows the app. */
  serviceConversation?: Readonly<{ url: string; goodsCode: string; token: string }>
  /** The chat with the service everywhere else. */
  serviceChatUrl?: string
  /** The app's pages in the stores. */
  marketUrls?: { ios?: string; android?: string }
  /** The lines at the foot of the about page. */
  legalNotice?: string[]
  /** The web domain that is registered with WeChat Pay, which a wrapper sends as `Referer`. */
  payReferer?: string
  mapService?: Readonly<MapService>
  /** Where a project's workers clock in until a place has been chosen. */
  defaultPlace?: Readonly<Position & { title: string }>
  /** Takes the place of the browser's position while `APP_ENV` is "development". */
  demoPosition?: Readonly<Position>
  device?: 'auto' | 'double'
  /** What the double claims to be. */
  doubleSystem?: { os?: 'ios' | 'android' | 'other'; isWrapper?: boolean; statusBarHeight?: number }
  /** What the double answers from the start, in place of its demonstration answers. */
  doubleAnswers?: Partial<DoubleAnswers>
}

declare global {
  interface Window {
    quenvoroSettings?: Settings
  }
}

export function settings(): Readonly<Settings> {
  if (!window.quenvoroSettings) throw new Error('settings.js has not been loaded')
  return window.quenvoroSettings
}

/** The addresses of the servers. */
export function appEnv(): Readonly<AppEnv> {
  return settings().appEnv
}

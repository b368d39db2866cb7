import type { DoubleAnswers } from '@/device/double'
import type { Position, SystemInfo } from '@/device/types'

export const APP_VERSION = { name: '1.3.6', code: 136 }

interface AppEnv {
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
interface OssConfig {
  bucket: string
  uploadImageUrl: string
  /** How many hours an upload's policy lives. */
  timeout?: number
  /** The largest file, in bytes. */
  maxSize?: number
}

/** The service that finds addresses and supplies the maps. */
interface MapService {
  url: string
  key: string
  /** The address of a tile, with {x}, {y} and {z}. The tiles must use GCJ-02 coordinates. */
  tiles: string
}

/** The contents of `settings.js`, which is served beside the app. */
export interface Settings {
  appEnv: Readonly<AppEnv>
  ossConfig: Readonly<OssConfig>
  /** Where the app is on the web; empty means here. */
  webEditionUrl?: string
  versionRecordsUrl?: string
  /** The page that shows a document; it gets the document's address as `url`. Without it, that address itself is opened. */
  documentPreviewUrl?: string
  /** The address of a former picture host. It is cut off the picture addresses of the people in a flow. */
  formerPictureHost?: string
  /** The suite that DingTalk's authorisation panel asks for. */
  dingTalkClientId?: string
  /** Shown until the server's texts have been fetched. */
  servicePhone?: string
  /** DingTalk's page for a chat with the service: its address, and the codes by which it knows the app. */
  serviceConversation?: Readonly<{ url: string; goodsCode: string; token: string }>
  /** The page for a chat with the service outside of DingTalk. */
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
  /** Takes the place of the browser's position while `APP_API` is the local service. */
  demoPosition?: Readonly<Position>
  device?: 'auto' | 'double'
  /** The system that the device double claims to run on. */
  doubleSystem?: Partial<SystemInfo>
  /** What the device double answers from the start, in place of its demonstration answers. */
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

export function appEnv(): Readonly<AppEnv> {
  return settings().appEnv
}

import { shallowRef, type Component, type InjectionKey, type Ref, type ShallowRef } from 'vue'
import type { Address } from './address'
import type { WindowSettings } from './pageTable'

export type ShowReason = 'first' | 'page' | 'dialog' | 'app'
export type BackSource = 'key' | 'arrow'

export interface PageHooks {
  show: (reason: ShowReason) => unknown
  hide: () => unknown
  unload: () => unknown
  outdated: () => unknown
  backPress: (by: BackSource) => boolean
  /** The app may be reloaded, or ended by the phone. Gives what has to be there again afterwards, by name. */
  suspend: () => Record<string, unknown> | undefined
}

/** One entry of the stack. */
export interface OpenPage extends Address {
  id: number
  settings: WindowSettings
  message?: unknown
  /** Nothing until the page first comes into sight. */
  view: ShallowRef<Component | 'failed' | undefined>
  hooks: { [Name in keyof PageHooks]: Set<PageHooks[Name]> }
  nextShowReason: ShowReason
  /** The element that holds the page, once it is drawn. */
  frame?: HTMLElement
  /** What the page's `defineExpose` offers to the pages above it. */
  exposed?: unknown
  answer?: unknown
  /** What the page and its parts share, by whoever made it. */
  shared: Map<unknown, unknown>
  /** How many of its parts show by themselves that they load. */
  loadingParts: ShallowRef<number>
  /** How many saves of it are under way, from the tap on. Back is held once for them. */
  saves: number
  /** One of them goes out even if the page is left now, and its answer is not lost. */
  isCertain: boolean
  hasHeldBack: boolean
  /** One of them has been under way for too long. */
  isLate: ShallowRef<boolean>
  /** What `noteOutdated` had counted when the page last asked. */
  countAtRefresh?: number
  /** How many things lie over the page and close on Back. */
  layers: number
  /** Set while the opener waits for the answer. */
  answerOpener?: (answer: unknown) => void
}

export const OWN_PAGE: InjectionKey<OpenPage> = Symbol('page')
/** Whether what stands here can be seen. Whoever hides a part of a page provides it anew. */
export const IN_SIGHT: InjectionKey<Readonly<Ref<boolean>>> = Symbol('in sight')

let lastId = 0

export function createOpenPage(address: Address, settings: WindowSettings, message?: unknown): OpenPage {
  return {
    ...address,
    id: ++lastId,
    settings,
    message,
    view: shallowRef(),
    hooks: {
      show: new Set(),
      hide: new Set(),
      unload: new Set(),
      outdated: new Set(),
      backPress: new Set(),
      suspend: new Set(),
    },
    nextShowReason: 'first',
    shared: new Map(),
    loadingParts: shallowRef(0),
    saves: 0,
    isCertain: false,
    hasHeldBack: false,
    isLate: shallowRef(false),
    layers: 0,
  }
}

/** A hook that throws is reported and does not stop the others. */
export function callSafely<T>(hook: () => T): T | undefined {
  try {
    return hook()
  } catch (error) {
    reportError(error)
    return undefined
  }
}

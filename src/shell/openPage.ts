import { shallowRef, type Component, type InjectionKey, type Ref, type ShallowRef } from 'vue'
import type { Address } from './address'
import type { WindowSettings } from './pageTable'

type ShowReason = 'first' | 'page' | 'dialog' | 'app'
export type BackSource = 'key' | 'arrow'

export interface PageHooks {
  show: (reason: ShowReason) => unknown
  hide: () => unknown
  unload: () => unknown
  outdated: () => unknown
  backPress: (by: BackSource) => boolean
  /** Called when the app may be about to end. Gives, by name, what has to be there again after a reload. */
  suspend: () => Record<string, unknown> | undefined
}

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
  answer?: unknown
  /** What the page and its parts share, by the key given to `share`. */
  shared: Map<unknown, unknown>
  /** How many of its parts show by themselves that they load. */
  loadingParts: ShallowRef<number>
  /** The count of `noteOutdated` when the page last asked the server for what it shows. */
  countAtRefresh?: number
  /** How many things lie over the page and close on Back. */
  layers: number
  /** Set while the opener waits for the answer. */
  answerOpener?: (answer: unknown) => void
}

export const OWN_PAGE: InjectionKey<OpenPage> = Symbol('page')
/** Whether the component that injects this is in sight. A component that hides its content provides its own value. */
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

// For unit tests: the real shell, stores and request layers, over a network whose answers the test gives.
import { createPinia, disposePinia } from 'pinia'
import { expect, onTestFinished, vi } from 'vitest'
import { createApp, defineComponent, h } from 'vue'
import { connectServer, reportUnhandled } from '@/server'
import { definePages, hideToast, readSavedPages, relaunch, reopen, savePages } from '@/shell'
import { serverPorts, useSessionStore } from '@/store'
import App from './App.vue'
import { pageDefinitions } from './pageFiles'

export interface SentRequest {
  url: string
  method: string | undefined
  token: string | null
  body: unknown
  /** `answer` and `fail` return when the app has dealt with the outcome. */
  answer(envelope: { code: unknown; msg?: string; data?: unknown } | string): Promise<void>
  fail(): Promise<void>
}

/** For random histories: the same numbers below `limit` for the same seed. */
export function drawFrom(seed: number) {
  let state = seed
  return (limit: number): number => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)
    return ((mixed ^ (mixed >>> 14)) >>> 0) % limit
  }
}

/** Lets promises and drawing finish, without moving the clock. */
export async function settle(): Promise<void> {
  for (let turn = 0; turn < 3; turn++) await vi.advanceTimersByTimeAsync(0)
}

function stubNetwork(): SentRequest[] {
  const sent: SentRequest[] = []
  vi.stubGlobal('fetch', (url: string, { method, headers, body, signal }: RequestInit) => {
    return new Promise((resolve, reject) => {
      const lose = () => reject(new TypeError('Failed to fetch'))
      signal?.addEventListener('abort', lose)
      sent.push({
        url,
        method,
        token: new Headers(headers).get('token'),
        body: typeof body === 'string' ? JSON.parse(body) : body,
        answer(envelope) {
          resolve({ text: () => (typeof envelope === 'string' ? envelope : JSON.stringify(envelope)) })
          return settle()
        },
        fail() {
          lose()
          return settle()
        },
      })
    })
  })
  return sent
}

/** Tests have no layout, so every element counts as in sight. */
class PlayedObserver {
  observe: () => void
  disconnect = () => undefined
  constructor(tell: (entries: Partial<IntersectionObserverEntry>[]) => void) {
    this.observe = () => queueMicrotask(() => tell([{ isIntersecting: true }]))
  }
}

/** Starts the app on a blank main page, with a clock that stands still. `setup` runs inside that page. */
export async function startApp(setup: () => void = () => undefined) {
  vi.useFakeTimers({ now: new Date('2026-05-20T10:00:00+08:00') })
  const reported: unknown[] = []
  vi.stubGlobal('IntersectionObserver', PlayedObserver)
  vi.stubGlobal('ResizeObserver', PlayedObserver)
  vi.stubGlobal('reportError', (error: unknown) => reported.push(error))
  vi.stubGlobal('quenvoroSettings', {
    appEnv: {
      APP_API: 'https://api.test',
      APP_MS: 'https://ms.test',
      APP_WSS: 'wss://socket.test',
      APP_OSS: 'https://oss.test',
      APP_APPLICATION: 'https://application.test',
      APP_OTHER: 'https://other.test/v1',
      APP_ADMIN: '',
      APP_ENV: 'test',
    },
    ossConfig: { bucket: 'bucket', uploadImageUrl: 'https://bucket.test' },
  })
  const sent = stubNetwork()

  const mainPage = defineComponent(() => {
    setup()
    return () => h('main')
  })

  // The listeners of a store last as long as the app, which is one test.
  const listened = [window, document].map((target) => [target, vi.spyOn(target, 'addEventListener')] as const)

  const root = document.body.appendChild(document.createElement('div'))
  const pinia = createPinia()
  const app = createApp(App).use(pinia)
  app.config.errorHandler = reportUnhandled
  // The shell outlives a test. So the pages and the toast of the last test go before anything is drawn.
  definePages({ 'pages/index': { settings: {}, component: () => null } })
  relaunch('pages/index')
  hideToast()
  await settle()

  definePages({ ...pageDefinitions(), 'pages/index': { settings: {}, component: mainPage } })
  app.mount(root)
  connectServer(serverPorts())
  relaunch('pages/index')
  await settle()

  onTestFinished(() => {
    app.unmount()
    root.remove()
    disposePinia(pinia)
    for (const [target, { mock }] of listened)
      for (const [type, listener, options] of mock.calls) target.removeEventListener(type, listener, options)
  })

  const textsOf = (selector: string) => [...root.querySelectorAll(selector)].map((node) => node.textContent)
  return {
    sent,
    reported,
    last: (): SentRequest => sent.at(-1) ?? expect.unreachable('No request has been sent'),
    dialogs: () => textsOf('[role=alertdialog]'),
    toast: () => textsOf('[role=status]').join(''),
    /** The app ends, whatever it is doing, and is opened again. */
    async restart() {
      savePages({ user: '1', company: { id: '', name: '' } })
      useSessionStore().restarts++
      reopen(readSavedPages('1')[0]?.pages ?? [])
      await settle()
    },
    hasMask: () => root.querySelector('[role=progressbar]') !== null,
    /** Taps the last button with this text. */
    async tap(text: string) {
      const button = [...root.querySelectorAll('button')]
        .reverse()
        .find((node) => node.textContent.trim() === text)
      if (!button) throw new Error(`No button says ${text}, but: ${textsOf('button').join(', ')}`)
      // Vue ignores an event that is no younger than its listener.
      vi.advanceTimersByTime(1)
      button.click()
      await settle()
    },
  }
}

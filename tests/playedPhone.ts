// A phone with the app installed: the wrapper's own bridge script in the browser, with its native side played. The
// plugins' names and methods are read from their native sources, so that a call that no phone knows fails here too.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'

export type PhoneOs = 'android' | 'ios'

const PLUGINS = {
  android: {
    file: /Plugin\.(java|kt)$/,
    name: /@CapacitorPlugin\([^)]*?name\s*=\s*"(\w+)"/,
    method: /@PluginMethod(?:\((.*?)\))?\s+(?:public void|(?:override )?fun) (\w+)/g,
  },
  ios: {
    file: /Plugin\.swift$/,
    name: /jsName = "(\w+)"/,
    method: /(?:CAPPluginMethod|\.init)\(()name: "(\w+)/g,
  },
}
const INHERITED = [
  { name: 'addListener' },
  { name: 'removeListener' },
  { name: 'checkPermissions', rtype: 'promise' },
  { name: 'requestPermissions', rtype: 'promise' },
]

/** What the native side tells the bridge of its plugins. */
function readPlugins(os: PhoneOs) {
  const packages = JSON.parse(readFileSync('package.json', 'utf8')) as {
    dependencies: Record<string, string>
  }
  const { file, name, method } = PLUGINS[os]
  return Object.keys(packages.dependencies)
    .filter((dependency) => /capacitor(?!\/(core|android|ios)$)/.test(dependency))
    .map((dependency) => {
      const folder = join('node_modules', dependency, os)
      const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
      const source = readFileSync(join(folder, files.find((path) => file.test(path)) ?? ''), 'utf8')
      const own = [...source.matchAll(method)].map(([, , found = '']) => ({ name: found, rtype: 'promise' }))
      return { name: name.exec(source)?.[1], methods: [...INHERITED, ...own] }
    })
}

/** How the native side rejects a call. */
export class NativeFailure {
  constructor(
    readonly message: string,
    readonly code?: string,
  ) {}
}

/** By "Plugin.method". The user allows everything, and has an app for every address. */
const ANSWERS: Record<string, unknown> = {
  'AppLauncher.openUrl': { completed: true },
  'Contacts.requestPermissions': { contacts: 'granted' },
  'Contacts.getContacts': { contacts: [] },
  'Geolocation.requestPermissions': { location: 'granted' },
  // On the demonstration's site, as satellites see it.
  'Geolocation.getCurrentPosition': { coords: { latitude: 30.277, longitude: 120.01797 } },
  'Media.getAlbumsPath': { path: '/storage/media' },
}

interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: Record<string, unknown>
}

const CHANNELS = {
  android: 'window.androidBridge = { postMessage: toNative }',
  ios: 'window.webkit = { messageHandlers: { bridge: { postMessage: (call) => toNative(JSON.stringify(call)) } } }',
}
const BRIDGE = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'

/** Without an `os`, the page stays a browser's. */
export async function playPhone(page: Page, os?: PhoneOs) {
  const calls: Call[] = []
  const answers = { ...ANSWERS }

  /** The page may have gone meanwhile. */
  const tell = (result: object) =>
    page.evaluate(`Capacitor.fromNative(${JSON.stringify(result)})`).catch(() => undefined)

  async function answer(text: string): Promise<void> {
    const call = JSON.parse(text) as Call
    calls.push(call)
    if (call.methodName === 'addListener') return
    const data = answers[`${call.pluginId}.${call.methodName}`] ?? {}
    await tell(data instanceof NativeFailure ? { ...call, error: data } : { ...call, success: true, data })
  }

  if (os) {
    await page.exposeFunction('toNative', answer)
    await page.addInitScript(`
      ${CHANNELS[os]}
      window.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} }
      ${readFileSync(BRIDGE, 'utf8')}
      window.Capacitor.PluginHeaders = ${JSON.stringify(readPlugins(os))}
      // The agreements were accepted at an earlier start.
      if (location.host) localStorage.setItem('privacyConsent', 'true')`)
  }

  return {
    answers,
    /** The options of each call so far of a "Plugin.method". */
    calls: (name: string) =>
      calls
        .filter(({ pluginId, methodName }) => name === `${pluginId}.${methodName}`)
        .map(({ options }) => options),
    async pressBack() {
      const listener = calls.filter(({ options }) => options.eventName === 'backButton').at(-1)
      await tell({ ...listener, success: true, data: {} })
    },
  }
}

export type PlayedPhone = Awaited<ReturnType<typeof playPhone>>

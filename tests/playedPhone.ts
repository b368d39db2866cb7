// A phone with the app installed: the wrapper's own bridge script in the browser, with its native side played. The
// plugins' names and methods are read from their native sources, so that a call that no phone knows fails here too.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'

export type PhoneOs = 'android' | 'ios'

const PLUGIN_PACKAGES = /"(@?cap(?:acitor|go)(?!\/(?:core|android|ios)")[\w/-]+)":/g
const SOURCES = {
  android: {
    file: /Plugin\.(java|kt)$/,
    name: /@CapacitorPlugin\([^)]*?name\s*=\s*"(\w+)"/,
    method: /@PluginMethod[^{]*?(?:void|fun) (\w+)/g,
  },
  ios: {
    file: /Plugin\.swift$/,
    name: /jsName = "(\w+)"/,
    method: /(?:CAPPluginMethod|\.init)\(name: "(\w+)/g,
  },
}
const BRIDGE = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'
const CHANNELS = {
  android: 'window.androidBridge = { postMessage: toNative }',
  ios: 'window.webkit = { messageHandlers: { bridge: { postMessage: (call) => toNative(JSON.stringify(call)) } } }',
}

/** What the native side tells the bridge of its plugins. */
function readPlugins(os: PhoneOs) {
  const { file, name, method } = SOURCES[os]
  return [...readFileSync('package.json', 'utf8').matchAll(PLUGIN_PACKAGES)].map(([, dependency = '']) => {
    const folder = join('node_modules', dependency, os)
    const paths = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((path) => file.test(path))
    const source = paths.map((path) => readFileSync(join(folder, path), 'utf8')).join('\n')
    const own = [...source.matchAll(method)].map(([, found]) => found)
    const promises = ['checkPermissions', 'requestPermissions', ...own]
    const methods = promises.map((found) => ({ name: found, rtype: 'promise' }))
    return {
      name: name.exec(source)?.[1],
      methods: [{ name: 'addListener' }, { name: 'removeListener' }, ...methods],
    }
  })
}

/** By "Plugin.method"; an `error` rejects. The user allows everything, and has an app for every address. */
const ANSWERS: Record<string, { error?: { message: string; code?: string }; [key: string]: unknown }> = {
  'AppLauncher.openUrl': { completed: true },
  'CapgoInAppBrowser.checkPermissions': { camera: 'granted' },
  'CapgoInAppBrowser.openWebView': { id: 'hidden' },
  'Contacts.requestPermissions': { contacts: 'granted' },
  'Contacts.getContacts': { contacts: [] },
  'Geolocation.requestPermissions': { location: 'granted' },
  // On the demonstration's site, as satellites see it.
  'Geolocation.getCurrentPosition': { coords: { latitude: 30.277, longitude: 120.01797 } },
  'Media.getAlbumsPath': { path: '/storage/media' },
}

interface Call {
  pluginId: string
  methodName: string
  options: Record<string, unknown>
}

/** Without an `os`, the page stays a browser's. */
export async function playPhone(page: Page, os?: PhoneOs) {
  const calls: Call[] = []
  const answers = { ...ANSWERS }
  /** The page may have gone meanwhile. */
  const run = (script: string) => page.evaluate(script).catch(() => undefined)
  const tell = (result: object) => run(`Capacitor.fromNative(${JSON.stringify(result)})`)

  /** A hidden page only leads to the payment app, and only a page that the service gives. */
  async function leadsOut({ pluginId, options: { url, headers } }: Call): Promise<boolean> {
    if (!String(url).startsWith('http')) return false
    if (pluginId !== 'CapgoInAppBrowser') return true
    return (await page.request.get(String(url), { headers: headers as Record<string, string> })).ok()
  }

  async function answer(text: string): Promise<void> {
    const call = JSON.parse(text) as Call
    calls.push(call)
    if (call.methodName === 'addListener') return
    const { error, ...data } = answers[`${call.pluginId}.${call.methodName}`] ?? {}
    // The phone's browser, which plays the payment app, too.
    if (!error && (await leadsOut(call)))
      await run(`void open('${String(call.options.url)}', '', 'noopener')`)
    await tell({ ...call, success: !error, error, data })
  }

  const report = (eventName: string, data = {}) =>
    tell({ ...calls.find(({ options }) => options.eventName === eventName), success: true, data })

  if (os) {
    await page.exposeFunction('toNative', answer)
    await page.addInitScript(`
      ${CHANNELS[os]}
      window.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} }
      ${readFileSync(BRIDGE, 'utf8')}
      window.Capacitor.PluginHeaders = ${JSON.stringify(readPlugins(os))}
      // The agreements were accepted at an earlier start.
      if (location.host && window === top) localStorage.setItem('privacyConsent', 'true')`)
  }

  return {
    os,
    answers,
    /** The options of each call so far of a "Plugin.method". */
    calls: (name: string) =>
      calls.filter((call) => name === `${call.pluginId}.${call.methodName}`).map(({ options }) => options),
    /** Tells the app of an event. */
    report,
    pressBack: () => report('backButton'),
  }
}

export type PlayedPhone = Awaited<ReturnType<typeof playPhone>>

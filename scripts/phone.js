// Builds the app with the settings of a service, and copies it into the projects for Android and iPhones:
//   npm run phone -- production-settings.js
import { spawnSync } from 'node:child_process'
import { copyFileSync, readFileSync } from 'node:fs'
import { runInNewContext } from 'node:vm'

/** @param {string} command */
function run(command) {
  const { status } = spawnSync(command, { stdio: 'inherit', shell: true })
  if (status !== 0) process.exit(status ?? 1)
}

/** @type {(settings: object, path?: string) => [name: string, text: string][]} */
function textsIn(settings, path = '') {
  /** @type {[string, unknown][]} */
  const entries = Object.entries(settings)
  return entries.flatMap(([key, value]) => {
    if (typeof value === 'string') return [[path + key, value]]
    return value && typeof value === 'object' ? textsIn(value, `${path}${key}.`) : []
  })
}

/**
 * A phone brings the app along, so that "/api" or "here" would lead into the app itself.
 * @param {import('@/shell/settings').Settings} settings
 */
function findUnreachable({ webEditionUrl = '', ...settings }) {
  const isNeeded = /^(appEnv\.(?!APP_ENV$)|ossConfig\.uploadImageUrl|webEditionUrl)/
  return textsIn({ webEditionUrl, ...settings }).filter(([name, text]) =>
    isNeeded.test(name) ? !/^(https|wss):/.test(text) : /^\.{0,2}\//.test(text),
  )
}

const file = process.argv[2]
if (!file) {
  console.error('Name the settings file of the service:  npm run phone -- production-settings.js')
  process.exit(1)
}

/** @type {{ quenvoroSettings?: import('@/shell/settings').Settings }} */
const window = {}
runInNewContext(readFileSync(file, 'utf8'), { window })
if (!window.quenvoroSettings) throw new Error(`${file} sets no window.quenvoroSettings`)
const unreachable = findUnreachable(window.quenvoroSettings)
if (unreachable.length > 0) {
  console.error(`A phone needs whole https addresses. In ${file} these are none:`)
  for (const [name, address] of unreachable) console.error(`  ${name}: '${address}'`)
  process.exit(1)
}

run('npx vite build --outDir .cache/phone')
copyFileSync(file, '.cache/phone/settings.js')
// The wrapper's tool has the version of its packages, and needs a newer Node than the rest.
const [, version] =
  /"version": "(.+)"/.exec(readFileSync('node_modules/@capacitor/core/package.json', 'utf8')) ?? []
run(`npm exec --yes --package=node@24 --package=@capacitor/cli@${version} -- cap sync`)

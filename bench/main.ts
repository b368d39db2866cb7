// Measures the production build and prints each figure beside its floor. It is no test and fails nothing.
import { execSync } from 'node:child_process'
import { join, resolve } from 'node:path'
import { chromium } from '@playwright/test'
import { build } from 'vite'
import { findChromium } from '../scripts/findChromium.js'
import { measureForms } from './forms.ts'
import { printRow } from './harness.ts'
import { measureLists } from './lists.ts'
import { measureMessages } from './messages.ts'
import { measureLeaks, measureMoves } from './moves.ts'
import { measurePickers } from './pickers.ts'
import { repeatTogether, ROUNDS } from './rounds.ts'
import { measureScripts } from './scripts.ts'
import { measureStart } from './start.ts'

const MEASURES = {
  start: measureStart,
  moves: measureMoves,
  leaks: measureLeaks,
  pickers: measurePickers,
  messages: measureMessages,
  forms: measureForms,
  scripts: measureScripts,
  lists: measureLists,
}

// `npm run bench -- start moves` measures only those.
const names = process.argv.slice(2)
const chosen = Object.entries(MEASURES).filter(([name]) => names.length === 0 || names.includes(name))
// `BESIDE=path npm run bench` measures the older checkout there, too, and says by which factor each value has grown since.
// After "GROWN?" that may still be chance: measure it again, alone.
const checkouts = ['.', process.env.BESIDE].flatMap((path) => (path ? resolve(path) : []))

async function buildFloor(name: string, root: string): Promise<string> {
  const outDir = resolve('.cache/bench', name)
  const output = { outDir, emptyOutDir: true }
  await build({ root, configFile: 'vite.config.ts', logLevel: 'warn', build: output })
  return outDir
}

for (const cwd of checkouts)
  execSync('npm run build && npm run build:developer', { cwd, stdio: ['ignore', 'ignore', 'inherit'] })
const floor = await buildFloor('floor', 'bench/floor')
const formFloor = await buildFloor('form-floor', 'bench/floor/form')

const builds = await Promise.all(
  checkouts.map(async (path) => {
    const service = (await import(
      join(path, 'service/testServer.ts')
    )) as typeof import('../service/testServer.ts')
    // No thumb is faster, and the app drops what is.
    const browser = await chromium.launch({ executablePath: findChromium(), slowMo: 300 })
    return { path, browser, start: service.startTestServer }
  }),
)

console.log(
  `Chromium ${builds[0]?.browser.version()}, processor slowed four times, medians of up to ${ROUNDS} rounds\n`,
)
for (const [name, measure] of chosen) {
  const repeatOf = repeatTogether(builds.length)
  // Each with worlds of its own: what one does to the records would reach the next.
  const benches = await Promise.all(
    builds.map(async ({ path, browser, start }, place) => ({
      browser,
      repeat: repeatOf(place),
      app: await start(join(path, 'dist')),
      developer: await start(join(path, '.cache/developer')),
      floor: await start(floor),
      formFloor: await start(formFloor),
    })),
  )
  try {
    const [rows = [], older] = await Promise.all(benches.map(measure))
    for (const [index, row] of rows.entries()) printRow(row, older?.[index])
  } catch (error) {
    // What the others measure takes long, and is not to be lost.
    console.error(`${name} broke off:`, error)
    process.exitCode = 1
    await Promise.all(builds.flatMap(({ browser }) => browser.contexts().map((context) => context.close())))
  }
  for (const { browser, repeat, ...servers } of benches)
    for (const server of Object.values(servers)) server.close()
}

for (const { browser } of builds) await browser.close()

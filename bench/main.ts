// Measures the production build and prints each figure beside its floor. It is no test and fails nothing.
import { resolve } from 'node:path'
import { chromium } from '@playwright/test'
import { build } from 'vite'
import { findChromium } from '../scripts/findChromium.js'
import { startTestServer } from '../service/testServer.ts'
import { measureApproval } from './approval.ts'
import { measureAttendance } from './attendance.ts'
import { measureBudgets } from './budgets.ts'
import { measureConstruction } from './construction.ts'
import { measureForms } from './forms.ts'
import { printRow } from './harness.ts'
import { measureImports } from './imports.ts'
import { measureInvoices } from './invoices.ts'
import { measureMessages } from './messages.ts'
import { measureLeaks, measureMoves } from './moves.ts'
import { measureOutsiders } from './outsiders.ts'
import { measurePeople } from './people.ts'
import { measurePhotos } from './photos.ts'
import { measurePickers } from './pickers.ts'
import { measureProjects } from './projects.ts'
import { measureReports } from './reports.ts'
import { measureRules } from './rules.ts'
import { measureShop } from './shop.ts'
import { measureStart } from './start.ts'
import { measureVideos } from './videos.ts'
import { measureWorkbench } from './workbench.ts'

const MEASURES = {
  start: measureStart,
  moves: measureMoves,
  leaks: measureLeaks,
  pickers: measurePickers,
  photos: measurePhotos,
  messages: measureMessages,
  forms: measureForms,
  approval: measureApproval,
  budgets: measureBudgets,
  invoices: measureInvoices,
  workbench: measureWorkbench,
  attendance: measureAttendance,
  rules: measureRules,
  projects: measureProjects,
  reports: measureReports,
  construction: measureConstruction,
  imports: measureImports,
  people: measurePeople,
  shop: measureShop,
  outsiders: measureOutsiders,
  videos: measureVideos,
}

// `npm run bench -- start moves` measures only those.
const names = process.argv.slice(2)
const chosen = Object.entries(MEASURES).filter(([name]) => names.length === 0 || names.includes(name))

async function buildInto(name: string, options: { root?: string; mode?: string } = {}): Promise<string> {
  const outDir = `.cache/bench/${name}`
  const output = { outDir: resolve(outDir), emptyOutDir: true }
  await build({ ...options, configFile: 'vite.config.ts', logLevel: 'warn', build: output })
  return outDir
}

const app = await buildInto('app')
const developer = await buildInto('developer', { mode: 'developer' })
const floor = await buildInto('floor', { root: 'bench/floor' })
const formFloor = await buildInto('form-floor', { root: 'bench/floor/form' })
const chartFloor = await buildInto('chart-floor', { root: 'bench/floor/chart' })
// No thumb is faster, and the app drops what is.
const browser = await chromium.launch({ executablePath: findChromium(), slowMo: 300 })

console.log(`Chromium ${browser.version()}, processor slowed four times, medians of 21 interleaved rounds\n`)
for (const [name, measure] of chosen) {
  // Each with worlds of its own: what one does to the records would reach the next.
  const servers = {
    app: await startTestServer(app),
    developer: await startTestServer(developer),
    floor: await startTestServer(floor),
    formFloor: await startTestServer(formFloor),
    chartFloor: await startTestServer(chartFloor),
  }
  try {
    const rows = await measure({ browser, ...servers })
    rows.forEach(printRow)
  } catch (error) {
    // The others take an hour, which is not to be lost.
    console.error(`${name} broke off:`, error)
    process.exitCode = 1
    await Promise.all(browser.contexts().map((context) => context.close()))
  }
  for (const server of Object.values(servers)) server.close()
}

await browser.close()

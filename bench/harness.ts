import { setTimeout } from 'node:timers/promises'
import type { Browser, BrowserContextOptions } from '@playwright/test'
import type { TestServer } from '../service/testServer.ts'

const ROUNDS = 21
const SLOWDOWN = 4

export interface Bench {
  browser: Browser
  app: TestServer
  /** The production build plus the developers' pages. */
  developer: TestServer
  /** An empty Vue page with one input. */
  floor: TestServer
  /** A plain Vue page whose button shows 200 labelled inputs. */
  formFloor: TestServer
}

export interface Row {
  name: string
  value: number
  unit: string
  /** What the value is held against. With one, `limit` is a factor; without, it is in `unit`. */
  floor?: number
  limit: number
}

/** Lets the work that the last step left behind run out, so that it is not charged to the next. */
export const rest = () => setTimeout(300)

/** A phone with an empty cache and a slow processor. */
export async function openPhone(browser: Browser, storageState?: BrowserContextOptions['storageState']) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    storageState,
  })
  const page = await context.newPage()
  // tsx wraps named functions in a call of this, also in the code that is sent to the page.
  await page.addInitScript('window.__name = (value) => value')
  const devTools = await context.newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  return { page, devTools, close: () => context.close() }
}

/** Runs `round` again and again, and gives the median of each number it returns. A round measures floor and value. */
export async function medians<Name extends string>(round: () => Promise<Record<Name, number>>) {
  const results: Record<Name, number>[] = []
  for (let count = 0; count < ROUNDS; count++) results.push(await round())
  const medianOf = (name: Name) => results.map((result) => result[name]).sort((a, b) => a - b)[ROUNDS >> 1]
  const names = Object.keys(results[0] ?? {}) as Name[]
  return Object.fromEntries(names.map((name) => [name, medianOf(name)])) as Record<Name, number>
}

export function printRow({ name, value, unit, floor, limit }: Row): void {
  const amount = (number: number) => `${Number.isInteger(number) ? number : number.toFixed(1)} ${unit}`.trim()
  const measured = floor === undefined ? value : value / floor
  const columns = [
    name.padEnd(36),
    amount(value).padStart(11),
    (floor === undefined ? '' : `floor ${amount(floor)}`).padStart(18),
    (floor === undefined ? '' : `${measured.toFixed(2)} ×`).padStart(8),
    `  at most ${floor === undefined ? amount(limit) : `${limit} ×`}`,
    measured > limit ? '  OVER' : '',
  ]
  console.log(columns.join(''))
}

import { setTimeout as sleep } from 'node:timers/promises'
import type { Browser, BrowserContextOptions, Page } from '@playwright/test'
import { issueToken } from '../service/areas/accounts/signIn.ts'
import type { TestServer } from '../service/testServer.ts'
import { compare, MOST_GROWTH, type Repeat } from './rounds.ts'

export const SLOWDOWN = 4

export const TOP = '[data-page]:not([inert]), #app > main'

declare global {
  /** In a page: waits for the next paint. */
  function painted(): Promise<void>
}

export interface Bench {
  browser: Browser
  repeat: Repeat
  app: TestServer
  /** The production build plus the developers' pages. */
  developer: TestServer
  /** An empty Vue page with one input. */
  floor: TestServer
  /** A plain Vue page whose button opens another, with 200 labelled inputs. */
  formFloor: TestServer
}

export interface Row {
  name: string
  /** A list has one of each round. */
  value: number | number[]
  unit: string
  /** What the value is held against. With one, `limit` is a factor; without, it is in `unit`. */
  floor?: number | number[]
  limit: number
}

/** Lets the work that the last step left behind run out, so that it is not charged to the next. */
export const rest = () => sleep(300)

/** A phone with an empty cache and a slow processor. */
export async function openPhone(browser: Browser, storageState?: BrowserContextOptions['storageState']) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    storageState,
  })
  const page = await context.newPage()
  // tsx wraps named functions in a call of `__name`, also in the code that is sent to the page.
  await page.addInitScript(`
    window.__name = (value) => value
    window.painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
  `)
  const devTools = await context.newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  return { page, devTools, close: () => context.close() }
}

export async function signIn(page: Page, { world }: TestServer, { id }: { id: string }): Promise<void> {
  const token = issueToken(world, id)
  const stored = JSON.stringify({ ...token, newDate: Date.now() + token.expires, user: id })
  await page.addInitScript((text) => localStorage.setItem('token', text), stored)
}

/**
 * Taps the button or tab whose name begins with `name`. Gives the ms until `first` and until `last` have been painted, and the longest that a tap
 * would have had to wait in between.
 */
export function timeOpening(page: Page, name: string, first: string, last: string) {
  return page.evaluate(
    async ([top = '', button, firstText = '', lastText = '']) => {
      const findOpener = () =>
        [...document.querySelectorAll<HTMLElement>('button, [role="tab"]')].find(
          (node) =>
            !node.closest('[inert]') && (node.ariaLabel ?? node.textContent.trim()).startsWith(button ?? ''),
        )
      const asked = performance.now()
      while (!findOpener()) {
        await painted()
        if (performance.now() > asked + 10_000) throw new Error(`No button is called ${button}`)
      }
      const times = { usable: 0, whole: 0, pause: 0 }

      function probe() {
        const asked = performance.now()
        setTimeout(() => {
          times.pause = Math.max(times.pause, performance.now() - asked)
          if (times.whole === 0) probe()
        })
      }

      await painted()
      const start = performance.now()
      findOpener()?.click()
      while (times.whole === 0) {
        // What stands there now has been painted only after the next paint.
        const text = document.querySelector(top)?.textContent ?? ''
        await painted()
        const elapsed = performance.now() - start
        if (times.usable === 0 && text.includes(firstText)) {
          times.usable = elapsed
          probe()
        }
        if (text.includes(lastText)) times.whole = elapsed
        if (elapsed > 10_000) throw new Error(`${lastText} never showed`)
      }
      return times
    },
    [TOP, name, first, last],
  )
}

/** The ms from a letter in the input at `index` to the paint, as the mean of four letters. */
export function timeKeystroke(page: Page, index: number): Promise<number> {
  return page.evaluate(
    async ([top, at]) => {
      const pause = () => new Promise((resolve) => setTimeout(resolve, 150))
      const input = document.querySelector(top)?.querySelectorAll('input')[at]
      if (!input) throw new Error('There is no such input')
      input.focus()
      let sum = 0
      for (let count = 1; count <= 4; count++) {
        await pause()
        await painted()
        const start = performance.now()
        input.value = String(count * 7)
        input.dispatchEvent(new InputEvent('input', { bubbles: true }))
        await painted()
        sum += performance.now() - start
      }
      return sum / 4
    },
    [TOP, index] as const,
  )
}

/** The ms from a number in the input at `index` until the next input, which a script fills with its double, is painted. */
export function timeCalculation(page: Page, index: number): Promise<number> {
  return page.evaluate(
    async ([top, at]) => {
      const inputs = document.querySelector(top)?.querySelectorAll('input') ?? []
      const [source, result] = [inputs[at], inputs[at + 1]]
      if (!source || !result) throw new Error('There are no such inputs')
      const next = Number.parseFloat(source.value || '0') + 1
      source.focus()
      await new Promise((resolve) => setTimeout(resolve, 150))
      await painted()
      const start = performance.now()
      source.value = String(next)
      source.dispatchEvent(new InputEvent('input', { bubbles: true }))
      while (Number.parseFloat(result.value) !== next * 2) {
        await painted()
        if (performance.now() > start + 10_000) throw new Error('Nothing was calculated')
      }
      await painted()
      return performance.now() - start
    },
    [TOP, index] as const,
  )
}

/** The longest that the page stood still while `act` ran. */
export async function longestPause(page: Page, act: () => Promise<unknown>): Promise<number> {
  const watch = await page.evaluateHandle(() => {
    const seen = { longest: 0, last: performance.now(), isOver: false }
    function frame() {
      const now = performance.now()
      Object.assign(seen, { longest: Math.max(seen.longest, now - seen.last), last: now })
      if (!seen.isOver) requestAnimationFrame(frame)
    }
    frame()
    return seen
  })
  await act()
  await rest()
  return watch.evaluate((seen) => Object.assign(seen, { isOver: true }).longest)
}

function median(value: number | number[]): number {
  const list = [value].flat().sort((a, b) => a - b)
  return list[list.length >> 1] ?? NaN
}

/** How the value stands to that of an older build. */
function growth(value: Row['value'], older: Row['value']): string {
  const { factor, doubt } = compare([value].flat(), [older].flat())
  const mark = factor - doubt > MOST_GROWTH ? '  GROWN' : '  GROWN?'
  return `  older build × ${factor.toFixed(2)}${doubt ? ` ± ${doubt.toFixed(2)}` : ''}${factor > MOST_GROWTH ? mark : ''}`
}

export function printRow({ name, value, unit, floor, limit }: Row, older?: Row): void {
  const amount = (number: number) => `${Number.isInteger(number) ? number : number.toFixed(1)} ${unit}`.trim()
  const measured = floor === undefined ? median(value) : median(value) / median(floor)
  const columns = [
    name.padEnd(36),
    amount(median(value)).padStart(11),
    (floor === undefined ? '' : `floor ${amount(median(floor))}`).padStart(18),
    (floor === undefined ? '' : `${measured.toFixed(2)} ×`).padStart(8),
    `  at most ${floor === undefined ? amount(limit) : `${limit} ×`}`,
    measured > limit ? '  OVER' : '',
    older ? growth(value, older.value) : '',
  ]
  console.log(columns.join(''))
}

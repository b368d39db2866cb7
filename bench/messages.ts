/*
 * Measures what held and arriving messages cost the home page: a start from stored state, one new
 * message, a burst of 500 and the opening of a long list. The test writes messages straight into
 * the server's world, and a script put into the page before it loads notes in two globals what
 * reaches it. Comparisons give one user few messages and another many, and time both in turn. The
 * phone with many outlives its comparison, so that the burst can use it, and has to be closed by
 * whoever receives it.
 */
import type { Page } from '@playwright/test'
import { sendMessage } from '../service/post.ts'
import { DEMO_PEOPLE } from '../service/people.ts'
import type { TestServer } from '../service/testServer.ts'
import { longestPause, openPhone, rest, signIn, type Bench, type Row } from './harness.ts'
import { coldStart } from './start.ts'

declare global {
  interface Window {
    /**
     * When each socket frame came, by the page's own clock. The list only grows, so a measurement
     * notes its length first and looks at what lies beyond.
     */
    frameTimes: number[]
    cacheWrites: number
  }
}

const { foreman, manager } = DEMO_PEOPLE
const TICKER = '.home-list time'

function send({ world }: TestServer, userId: string, send_time = Date.now()): void {
  const content = ['项目', '物资', '金额'].map((key) => ({
    key,
    value: '云杉路综合管廊',
    is_row: 1 as const,
  }))
  sendMessage(world, userId, 'backlog', {
    company_id: '11',
    title: `采购申请${world.lastId}`,
    skip_id: `s${world.lastId}`,
    send_time,
    content,
  })
}

function hold(server: TestServer, userId: string, count: number): void {
  server.world.messages = server.world.messages.filter((message) => message.userId !== userId)
  // The messages are 1 ms apart and end just before now: 100 of them run from 100 ms ago to 1 ms
  // ago. One sent later is thus the newest.
  const start = Date.now() - count
  for (let index = 0; index < count; index++) send(server, userId, start + index)
}

/** Runs in the page: notes when each frame of the socket came, and counts the cache's writes. */
function watchFrames(): void {
  window.frameTimes = []
  window.cacheWrites = 0
  window.WebSocket = class extends WebSocket {
    constructor(url: string | URL, protocol?: string | string[]) {
      super(url, protocol)
      // Registered in the constructor, before the app can add a listener of its own, so the time
      // is noted ahead of the app's work on the frame.
      this.addEventListener('message', () => window.frameTimes.push(performance.now()))
    }
  }
  // Fetched before the prototype is changed, or the replacement would call itself without end.
  const setItem = localStorage.setItem.bind(localStorage)
  Storage.prototype.setItem = (key, value) => {
    if (key.startsWith('kwClass')) window.cacheWrites++
    setItem(key, value)
  }
}

async function openHome({ browser, app }: Bench, userId: string) {
  const phone = await openPhone(browser)
  await signIn(phone.page, app, { id: userId })
  // Must come before `goto`, as it takes effect in documents loaded afterwards. The function is
  // sent as text and can use nothing from this module.
  await phone.page.addInitScript(watchFrames)
  await phone.page.goto(app.url, { waitUntil: 'networkidle' })
  await phone.page.locator(TICKER).first().waitFor()
  return phone
}

async function measureRestoredStart(bench: Bench): Promise<Row> {
  hold(bench.app, foreman.id, 100)
  const { page, close } = await openHome(bench, foreman.id)
  // The stored state holds only what has been written by then. Without this wait the restored
  // starts might find no cache.
  await page.waitForFunction(() => localStorage.getItem('kwClass11'))
  const stored = await page.context().storageState()
  await close()
  const { floor, time } = await bench.repeat(async () => ({
    floor: (await coldStart(bench, bench.floor.url)).time,
    time: (await coldStart(bench, bench.app.url, { selector: TICKER, stored })).time,
  }))
  return { name: 'Restored start to cached messages', value: time, unit: 'ms', floor, limit: 4.2 }
}

/** The ms from a frame's arrival until the page has been drawn anew and laid out. */
async function costOfMessage(server: TestServer, page: Page, userId: string): Promise<number> {
  // The promise is wrapped in an object because `evaluateHandle` would await a bare one, and the
  // message that settles it is sent only afterwards.
  const measuring = await page.evaluateHandle(() => ({
    cost: new Promise<number>((resolve) => {
      const count = window.frameTimes.length
      const observer = new MutationObserver(() => {
        const arrivedAt = window.frameTimes[count]
        // Other changes to the page can come before the frame. With 3 frames noted so far, the new
        // one is `frameTimes[3]`, and until that exists the observer keeps waiting.
        if (!arrivedAt) return
        observer.disconnect()
        document.querySelector('.home-list')?.getBoundingClientRect()
        resolve(performance.now() - arrivedAt)
      })
      observer.observe(document, { childList: true, characterData: true, subtree: true })
    }),
  }))
  await rest()
  send(server, userId)
  return measuring.evaluate(({ cost }) => cost)
}

async function measureBurst({ app, repeat }: Bench, page: Page, userId: string): Promise<Row[]> {
  await page.waitForTimeout(1500)
  const { pause, writes } = await repeat(async () => {
    const all = await page.evaluate(() => {
      window.cacheWrites = 0
      // The number of frames to wait for: with 120 noted already, the burst is complete at 620.
      return window.frameTimes.length + 500
    })
    const pause = await longestPause(page, async () => {
      for (let count = 0; count < 500; count++) send(app, userId)
      await page.waitForFunction((length) => window.frameTimes.length >= length, all)
      // Work and cache writes that are put off until after the last frame still count towards this
      // round.
      await page.waitForTimeout(1500)
    })
    return { pause, writes: await page.evaluate(() => window.cacheWrites) }
  }, 5)
  return [
    { name: 'Burst of 500: worst pause', value: pause, unit: 'ms', limit: 100 },
    { name: '  writes of the cache', value: writes, unit: '', limit: 499 },
  ]
}

/** The ms from the tap on the to-dos until their first card has been painted. */
async function timeToOpenList(page: Page): Promise<number> {
  await rest()
  const time = await page.evaluate(async () => {
    const start = performance.now()
    document.querySelector<HTMLElement>('.home-list .row')?.click()
    while (!document.querySelector('article')) await painted()
    await painted()
    return performance.now() - start
  })
  await page.getByRole('button', { name: '返回' }).click()
  // A card left over from this round would end the next round's loop at once.
  await page.locator('article').first().waitFor({ state: 'detached' })
  return time
}

/** Two phones side by side, one that holds few messages and one that holds many. */
async function compare(
  bench: Bench,
  counts: [number, number],
  timeOf: (page: Page, userId: string) => Promise<number>,
) {
  // The two users share one world, and `hold` replaces only the messages of the user it is given.
  // It runs before the phones open, so they start with the full number.
  hold(bench.app, foreman.id, counts[0])
  hold(bench.app, manager.id, counts[1])
  const [few, many] = [await openHome(bench, foreman.id), await openHome(bench, manager.id)]
  const times = await bench.repeat(async () => ({
    floor: await timeOf(few.page, foreman.id),
    value: await timeOf(many.page, manager.id),
  }))
  await few.close()
  return { times, many }
}

export async function measureMessages(bench: Bench): Promise<Row[]> {
  const start = await measureRestoredStart(bench)
  const arrival = await compare(bench, [100, 5000], (page, userId) => costOfMessage(bench.app, page, userId))
  const burst = await measureBurst(bench, arrival.many.page, manager.id)
  await arrival.many.close()
  const opening = await compare(bench, [20, 2000], timeToOpenList)
  await opening.many.close()
  return [
    start,
    { name: 'A new message with 5,000 held', ...arrival.times, unit: 'ms', limit: 2 },
    ...burst,
    { name: 'Opening a list of 2,000', ...opening.times, unit: 'ms', limit: 1.5 },
  ]
}

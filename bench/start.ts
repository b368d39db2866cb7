/*
 * Measures a cold start: the time until the page shows something to use, and how much script it
 * has begun to fetch by then. coldStart opens a phone, plants watchFor in the page before loading,
 * and waits for the moment that it notes. measureStart runs this on the floor's page and then on
 * the app, each on its own phone.
 */
import { gzipSync } from 'node:zlib'
import { openPhone, rest, type Bench, type Row } from './harness.ts'

declare global {
  interface Window {
    readyAt: Promise<number>
  }
}

/** Runs in the page: notes when an element has been painted without the splash over it. */
function watchFor(selector: string): void {
  window.readyAt = new Promise((resolve) => {
    const observer = new MutationObserver(() => {
      if (!document.querySelector(selector) || document.getElementById('splash')) return
      observer.disconnect()
      // The frame callback runs before painting, the timer after it. The time counts from the
      // start of the navigation.
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
    })
    observer.observe(document, { childList: true, subtree: true })
  })
}

interface Start {
  selector?: string
  /** What the phone has from before. */
  stored?: Parameters<typeof openPhone>[1]
}

/** To the first input, or the first element of `selector`. On a fresh phone, that has to take typing. */
export async function coldStart({ browser }: Bench, url: string, { selector = 'input', stored }: Start = {}) {
  const { page, close } = await openPhone(browser, stored)
  await page.addInitScript(watchFor, selector)
  await rest()
  // Goes on as soon as the new document is there, so that readyAt is the one of this page.
  await page.goto(url, { waitUntil: 'commit' })
  const time = await page.evaluate(() => window.readyAt)

  if (!stored) {
    const input = page.locator(selector).first()
    await input.pressSequentially('138')
    if ((await input.inputValue()) !== '138') throw new Error('The page took no typing')
  }

  const fetched = await page.evaluate(
    (until) =>
      performance
        .getEntriesByType('resource')
        .flatMap(({ name, startTime }) => (startTime < until ? name : [])),
    time,
  )
  await close()
  let bytes = 0
  // Packed here, so the size does not depend on how the server sends the files: 90000 bytes count
  // as 90 KB.
  for (const file of fetched.filter((name) => name.endsWith('.js'))) {
    bytes += gzipSync(await (await fetch(file)).arrayBuffer()).length
  }
  return { time, kilobytes: bytes / 1000 }
}

export async function measureStart(bench: Bench): Promise<Row[]> {
  const { floor, time, kilobytes } = await bench.repeat(async () => ({
    floor: (await coldStart(bench, bench.floor.url)).time,
    ...(await coldStart(bench, bench.app.url)),
  }))
  return [
    { name: 'Cold start to the login page', value: time, unit: 'ms', floor, limit: 2.3 },
    { name: 'Compressed script fetched before', value: kilobytes, unit: 'KB', limit: 90 },
  ]
}

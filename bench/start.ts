import { gzipSync } from 'node:zlib'
import { medians, openPhone, rest, type Bench, type Row } from './harness.ts'

declare global {
  interface Window {
    readyAt: Promise<number>
  }
}

/** Runs in the page: notes when an input has been painted with nothing over it. */
function watchForInput(): void {
  window.readyAt = new Promise((resolve) => {
    const observer = new MutationObserver(() => {
      if (!document.querySelector('input') || document.getElementById('splash')) return
      observer.disconnect()
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
    })
    observer.observe(document, { childList: true, subtree: true })
  })
}

async function coldStart({ browser }: Bench, url: string) {
  const { page, close } = await openPhone(browser)
  await page.addInitScript(watchForInput)
  await rest()
  await page.goto(url, { waitUntil: 'commit' })
  const time = await page.evaluate(() => window.readyAt)

  const input = page.locator('input').first()
  await input.pressSequentially('138')
  if ((await input.inputValue()) !== '138') throw new Error('The page took no typing')

  const fetched = await page.evaluate(
    (until) =>
      performance
        .getEntriesByType('resource')
        .flatMap(({ name, startTime }) => (startTime < until ? name : [])),
    time,
  )
  await close()
  let bytes = 0
  for (const file of fetched.filter((name) => name.endsWith('.js'))) {
    bytes += gzipSync(await (await fetch(file)).arrayBuffer()).length
  }
  return { time, kilobytes: bytes / 1000 }
}

export async function measureStart(bench: Bench): Promise<Row[]> {
  const { floor, time, kilobytes } = await medians(async () => ({
    floor: (await coldStart(bench, bench.floor.url)).time,
    ...(await coldStart(bench, bench.app.url)),
  }))
  return [
    { name: 'Cold start to the login page', value: time, unit: 'ms', floor, limit: 2.3 },
    { name: 'Compressed script fetched before', value: kilobytes, unit: 'KB', limit: 90 },
  ]
}

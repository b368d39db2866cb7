/*
 * Uploads nine photos on a developer page of the app and reports the longest pause of the page's
 * script and the memory that stays taken. measurePhotos first draws a large photo and a small
 * thumbnail to disk, since the rounds pick the one and answer image requests with the other. Each
 * round then has a phone of its own, and reads memory before and after the upload in the same
 * settled state.
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import { setTimeout } from 'node:timers/promises'
import type { Browser } from '@playwright/test'
import { issueToken } from '../service/areas/accounts/signIn.ts'
import { DEMO_PEOPLE } from '../service/people.ts'
import { drawUprightPhoto } from '../tests/pictures.ts'
import { openPhone, type Bench, type Row } from './harness.ts'

declare global {
  interface Window {
    longestPause: number
  }
}

const PHOTO = '.cache/bench/photo.jpg'
const THUMBNAIL = '.cache/bench/thumbnail.jpg'

/** Decoded pictures lie outside the script's heap, so this asks the system about the pages' processes. In MB. */
async function pageMemory(browser: Browser): Promise<number> {
  const devTools = await browser.newBrowserCDPSession()
  const { processInfo } = await devTools.send('SystemInfo.getProcessInfo')
  const ids = processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => id)
  const sizes = execFileSync('ps', ['-o', 'rss=', '-p', ids.join(',')], { encoding: 'utf8' })
  // ps prints one size in kilobytes per line, without a heading. The blank after the last line
  // break counts as 0, so 150000 and 90000 give 240 MB.
  return sizes.split('\n').reduce((sum, kilobytes) => sum + Number(kilobytes), 0) / 1000
}

function watchPauses(): void {
  let last = performance.now()
  window.longestPause = 0
  // A tick that comes late shows how long the script was busy: ticks at 0, 4 and 254 ms leave 250.
  setInterval(() => {
    window.longestPause = Math.max(window.longestPause, performance.now() - last)
    last = performance.now()
  }, 4)
}

async function storeNinePhotos({ browser, developer }: Bench) {
  const { page, devTools, close } = await openPhone(browser)
  const record = issueToken(developer.world, DEMO_PEOPLE.foreman.id)
  await page.addInitScript((token) => localStorage.setItem('token', token), JSON.stringify(record))
  // The real storage answers the grid with a thumbnail; the local one would send the whole photo.
  await page.route(/image\/resize/, (route) => route.fulfill({ path: THUMBNAIL }))
  await page.goto(`${developer.url}#/pages/developer/files`, { waitUntil: 'networkidle' })
  await page.getByRole('button', { name: '添加图片' }).first().click()
  // Listening has to begin before the click, or the event could be missed. The files are handed
  // over only after the first memory reading.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '选择图片' }).click()

  async function settledMemory() {
    await setTimeout(2000)
    await devTools.send('HeapProfiler.collectGarbage')
    return pageMemory(browser)
  }
  const before = await settledMemory()
  await page.evaluate(watchPauses)
  await (await chooser).setFiles(Array<string>(9).fill(PHOTO))
  await page.getByText('已上传 9 个').waitFor({ timeout: 120_000 })
  // Read before memory settles again, so that the forced garbage collection does not count as a
  // pause.
  const pause = await page.evaluate(() => window.longestPause)
  const kept = (await settledMemory()) - before
  await close()
  return { pause, kept }
}

export async function measurePhotos(bench: Bench): Promise<Row[]> {
  const painter = await bench.browser.newPage()
  mkdirSync('.cache/bench', { recursive: true })
  writeFileSync(PHOTO, (await drawUprightPhoto(painter, PHOTO, { width: 3000, height: 4000 })).buffer)
  writeFileSync(THUMBNAIL, (await drawUprightPhoto(painter, THUMBNAIL, { width: 240, height: 320 })).buffer)
  await painter.close()

  const { pause, kept } = await bench.repeat(() => storeNinePhotos(bench), 5)
  return [
    { name: 'Nine photos: longest pause', value: pause, unit: 'ms', limit: 200 },
    // One decoded photo takes 48 MB.
    { name: '  memory kept afterwards', value: kept, unit: 'MB', limit: 48 },
  ]
}

/*
 * Times a cold start at an outsider's reply link against one at the app's own address, then counts
 * the scripts that the reply page fetches while it is left idle.
 */
import { outsiderLinks } from '../service/areas/outsiders/seed.ts'
import { openPhone, type Bench, type Row } from './harness.ts'
import { coldStart } from './start.ts'

/** Long enough for every idle moment of a fresh start. */
const IDLE = 5000

export async function measureOutsiders(bench: Bench): Promise<Row[]> {
  const { browser, app } = bench
  const [link = ''] = Object.values(outsiderLinks(app.world))
  const url = app.url + link.slice(1)
  const reply = { selector: 'textarea', answer: '/api/companyApplicationH5/edit' }
  const { login, time } = await bench.repeat(async () => ({
    login: (await coldStart(bench, app.url)).time,
    time: (await coldStart(bench, url, reply)).time,
  }))

  const { page, close } = await openPhone(browser)
  await page.goto(url)
  await page.locator('textarea').waitFor()
  let files = 0
  // Listens only once the reply field is there, so the scripts that the page needed to show it are
  // not counted, just those that follow within `IDLE`.
  page.on('request', (request) => {
    if (/\.js$/.test(request.url())) files++
  })
  await page.waitForTimeout(IDLE)
  await close()
  return [
    { name: 'Reply page by its link', value: time, unit: 'ms', floor: login, limit: 1.5 },
    { name: 'Pages fetched ahead for an outsider', value: files, unit: 'files', limit: 0 },
  ]
}

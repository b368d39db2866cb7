/*
 * Counts the large parts that a form page fetches before they are needed, then times how long its
 * date and region pickers take to open. Each round also opens an empty pop-up, whose time serves
 * as the floor for both. The click and the waiting run inside the page, so no traffic between test
 * and browser is in the numbers.
 */
import type { Page } from '@playwright/test'
import { openPhone, rest, type Bench, type Row } from './harness.ts'

/** Taps a button and gives the ms until a pop-up that holds `text` has been painted. */
function openPopup(page: Page, button: string, text: string): Promise<number> {
  return page.evaluate(
    async ([name = '', wanted = '']) => {
      const isOpen = (popup: HTMLElement) =>
        popup.style.display !== 'none' && popup.textContent.includes(wanted)
      const opener = [...document.querySelectorAll('button')].find((node) =>
        (node.ariaLabel ?? node.textContent.trim()).startsWith(name),
      )
      if (!opener) throw new Error(`No button is called ${name}`)

      // Work still pending is painted first, so that it is not charged to the click.
      await painted()
      const start = performance.now()
      opener.click()
      // At least one paint is counted, even if the click opens the pop-up at once.
      do {
        await painted()
        if (performance.now() - start > 10_000) throw new Error(`${name} opened nothing`)
      } while (![...document.querySelectorAll<HTMLElement>('[role=dialog]')].some(isOpen))
      return performance.now() - start
    },
    [button, text],
  )
}

export async function measurePickers({ browser, developer, repeat }: Bench): Promise<Row[]> {
  const { page, close } = await openPhone(browser)
  const fetched: string[] = []
  // Has to listen before the page is loaded, or the requests of the start would be missed.
  page.on('request', (request) => fetched.push(request.url()))
  await page.goto(`${developer.url}#/pages/developer/form`, { waitUntil: 'networkidle' })
  await page.getByRole('button', { name: '空弹层' }).waitFor()
  const early = fetched.filter((url) => /RegionSheet|cropper|oss-sdk/.test(url)).length

  async function timeOf(button: string, text: string) {
    await rest()
    const time = await openPopup(page, button, text)
    await rest()
    await page.touchscreen.tap(200, 20)
    // A pop-up still on show could pass for the next one.
    await page.getByRole('dialog').waitFor({ state: 'hidden' })
    return time
  }
  const { floor, date, region } = await repeat(async () => ({
    floor: await timeOf('空弹层', ''),
    date: await timeOf('生日', '1988年'),
    region: await timeOf('项目地区', '广东省'),
  }))
  await close()
  return [
    { name: 'Large parts fetched before use', value: early, unit: 'files', limit: 0 },
    { name: 'Opening the date picker', value: date, unit: 'ms', floor, limit: 3 },
    { name: 'Opening the region picker', value: region, unit: 'ms', floor, limit: 3 },
  ]
}

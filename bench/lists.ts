// How a long list grows and scrolls.
import type { Page } from '@playwright/test'
import { TOP, type openPhone } from './harness.ts'

const FRAME = 1000 / 60

/** Scrolls to the list's end again and again. Gives the ms until each page, from the second on, has been painted. */
export function timePages(page: Page, pages: number): Promise<number[]> {
  return page.evaluate(
    async ([top, last]) => {
      const scroller = [...(document.querySelector(top)?.querySelectorAll('.scroll-view') ?? [])].at(-1)
      const cards = scroller?.getElementsByTagName('article') ?? []
      const times: number[] = []
      for (let number = 2; number <= last; number++) {
        await new Promise((resolve) => setTimeout(resolve, 60))
        await painted()
        const start = performance.now()
        scroller?.scrollTo(0, scroller.scrollHeight)
        do await painted()
        while (cards.length < number * 10)
        times.push(performance.now() - start)
      }
      return times
    },
    [TOP, pages] as const,
  )
}

/**
 * Scrolls the last scroller in 300 steps, of so many px or through the whole of it. Gives the frames that took, the
 * dropped ones included. What the filling of the list has left in the heap is swept first.
 */
export async function countFrames(
  { page, devTools }: Awaited<ReturnType<typeof openPhone>>,
  pixels?: number,
): Promise<number> {
  await devTools.send('HeapProfiler.collectGarbage')
  const ms = await page.evaluate(async (perStep) => {
    const frame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve))
    const scroller = [...document.querySelectorAll('.scroll-view')].at(-1)
    const start = await frame()
    let end = start
    for (let step = 0; step < 300; step++) {
      scroller?.scrollTo(0, step * (perStep ?? scroller.scrollHeight / 300))
      end = await frame()
    }
    return end - start
  }, pixels)
  return Math.round(ms / FRAME)
}

/** A plain list, each row as high as a card in px and with a line of text. */
export function showPlainRows(page: Page, length: number, height: number): Promise<void> {
  return page.evaluate(
    ([count, px]) => {
      const rows = Array.from({ length: count }, (_, index) => `<p style="height:${px}px">材料${index}号</p>`)
      document.body.innerHTML = `<div class="scroll-view" style="height:100vh;overflow:auto">${rows.join('')}</div>`
    },
    [length, height] as const,
  )
}

// How a long list grows and scrolls: the records of an application that has 500.
import type { Page } from '@playwright/test'
import { addRecord, purchase } from '../service/areas/records/seed.ts'
import { DEMO_PEOPLE } from '../service/people.ts'
import { openPhone, rest, signIn, TOP, type Bench, type Row } from './harness.ts'

const PAGES = 50
/** A round takes a quarter of a minute. */
const LIST_ROUNDS = 7
const FRAME = 1000 / 60

/** Scrolls to the list's end again and again. Gives the ms until each page, from the second on, has been painted. */
function timePages(page: Page): Promise<number[]> {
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
    [TOP, PAGES] as const,
  )
}

/**
 * Scrolls through the whole of the last scroller in 300 steps. Gives the frames that took, the dropped ones included.
 * What the filling of the list has left in the heap is swept first.
 */
async function countFrames({ page, devTools }: Awaited<ReturnType<typeof openPhone>>): Promise<number> {
  await devTools.send('HeapProfiler.collectGarbage')
  const ms = await page.evaluate(async () => {
    const frame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve))
    const scroller = [...document.querySelectorAll('.scroll-view')].at(-1)
    const start = await frame()
    let end = start
    for (let step = 0; step < 300; step++) {
      scroller?.scrollTo(0, step * (scroller.scrollHeight / 300))
      end = await frame()
    }
    return end - start
  })
  return Math.round(ms / FRAME)
}

/** A plain list, each row as high as a card in px and with a line of text. */
function showPlainRows(page: Page): Promise<void> {
  return page.evaluate((count) => {
    const rows = Array.from({ length: count }, (_, index) => `<p style="height:130px">材料${index}号</p>`)
    document.body.innerHTML = `<div class="scroll-view" style="height:100vh;overflow:auto">${rows.join('')}</div>`
  }, PAGES * 10)
}

export async function measureLists({ browser, developer, floor, repeat }: Bench): Promise<Row[]> {
  const { world } = developer
  world.records = []
  for (let count = 0; count < PAGES * 10; count++)
    addRecord(world, { ...purchase(`材料${count}号`, '安全网', 1, '202'), by: '203' })

  const [phone, plain] = [await openPhone(browser), await openPhone(browser)]
  await plain.page.goto(floor.url)
  await showPlainRows(plain.page)
  const { page } = phone
  await signIn(page, developer, DEMO_PEOPLE.foreman)
  await page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
  await page.getByRole('button', { name: '工作台' }).tap()
  const list = await repeat(async () => {
    await page.locator(TOP).getByRole('button', { name: '采购申请' }).first().tap()
    await page.getByRole('tab', { name: '全部申请' }).tap()
    await page.locator(TOP).getByRole('article').first().waitFor().then(rest)
    const times = await timePages(page)
    await rest()
    const frames = { frames: await countFrames(phone), plainFrames: await countFrames(plain) }
    await page.locator(TOP).getByRole('button', { name: '返回' }).tap().then(rest)
    return { ...frames, second: times[0] ?? NaN, last: times.at(-1) ?? NaN }
  }, LIST_ROUNDS)
  await Promise.all([phone, plain].map(({ close }) => close()))

  return [
    {
      name: 'Page 50 of records, against page 2',
      value: list.last,
      unit: 'ms',
      floor: list.second,
      limit: 2,
    },
    {
      name: '500 cards: frames for 300 steps',
      value: list.frames,
      unit: '',
      floor: list.plainFrames,
      limit: 1.1,
    },
  ]
}

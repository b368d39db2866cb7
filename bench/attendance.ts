import type { Page } from '@playwright/test'
import { DEMO_PEOPLE } from '../service/people.ts'
import { openPhone, rest, signIn, TOP, type Bench, type Row } from './harness.ts'
import { heapSize, move, openEmptyPage } from './moves.ts'

const INDEX = '/application/attend/index'
const FEW = 20
const MANY = 200

/** In ms: a tile waits for a second tap before it opens anything. */
const TILE_WAIT = 100

/** The ms from a tap on the tile until the button takes a punch, without the tile's wait and that for the day's data. */
function timeClock(page: Page): Promise<number> {
  return page.evaluate(
    async ([top, index, wait]) => {
      const buttons = () => [...document.querySelectorAll(`:is(${top}) button`)]
      const tile = buttons().find((node) => node.textContent.trim() === '考勤打卡')
      performance.clearResourceTimings()
      await painted()
      const start = performance.now()
      ;(tile as HTMLElement | undefined)?.click()
      do {
        await painted()
        if (performance.now() - start > 10_000) throw new Error('Nobody can clock in')
      } while (
        !buttons().some((node) => /(上班|下班)打卡\s*\d\d:\d\d:\d\d/.test(node.textContent)) ||
        document.querySelector('[role=progressbar]')
      )
      const elapsed = performance.now() - start
      const answers = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith(index))
      return elapsed - wait - (answers[0]?.duration ?? 0)
    },
    [TOP, INDEX, TILE_WAIT] as const,
  )
}

async function openWorkbench({ browser, developer }: Bench) {
  const phone = await openPhone(browser)
  await signIn(phone.page, developer, DEMO_PEOPLE.foreman)
  await phone.page.goto(developer.url, { waitUntil: 'networkidle' })
  await phone.page.getByRole('tab', { name: '工作台' }).tap()
  await phone.page.getByRole('button', { name: '考勤打卡' }).first().waitFor()
  return phone
}

export async function measureAttendance(bench: Bench): Promise<Row[]> {
  const [{ page, devTools, close }, plain] = [await openWorkbench(bench), await openEmptyPage(bench)]
  const times = await bench.repeat(async () => {
    const small = await rest().then(() => move(plain.page, 'small'))
    await move(plain.page, '返回')
    const clock = await rest().then(() => timeClock(page))
    await rest().then(() => move(page, '返回'))
    return { small, clock }
  })
  await plain.close()

  await page.clock.install()
  await timeClock(page)
  async function heapAfter(refreshes: number): Promise<number> {
    for (let count = 0; count < refreshes; count++) {
      const answer = page.waitForResponse((response) => response.url().endsWith(INDEX))
      await page.clock.fastForward(31_000)
      await (await answer).finished()
    }
    return heapSize(devTools)
  }
  const few = await heapAfter(FEW)
  const many = await heapAfter(MANY - FEW)
  await close()

  return [
    {
      name: 'Tile to a button that takes a punch',
      value: times.clock,
      unit: 'ms',
      floor: times.small,
      limit: 3,
    },
    { name: 'Heap after 200 refreshes, against 20', value: many, unit: 'KB', floor: few, limit: 1.05 },
  ]
}

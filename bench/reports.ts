/*
 * Compares a report of 30 charts with one of 3, finds the worst pause while the long one is
 * scrolled, and checks what repeated openings leave behind. sendReports puts the reports into the
 * world and answers their contents from here, so the service's work on them is not timed. The
 * pause is set against that of a tap on a second phone, which shows the floor's page. An opening
 * ends with the way back to the list, from which the next one starts.
 */
import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, QINGLING } from '../service/people.ts'
import { sendMessage } from '../service/post.ts'
import type { World } from '../service/world.ts'
import { chartOption } from './chartOption.ts'
import { longestPause, openPhone, rest, signIn, timeOpening, TOP, type Bench, type Row } from './harness.ts'
import { move, usageOf, usageRows } from './moves.ts'

const { foreman } = DEMO_PEOPLE
/**
 * 3 is the floor, 30 the long report, and 6 serves the check of what openings leave behind.
 */
const LENGTHS = [3, 6, 30]
const nameOf = (length: number) => `${length}张图`

/** Reports of so many equal charts, which have been read before. */
async function sendReports(page: Page, world: World): Promise<void> {
  world.messages = world.messages.filter(({ userId }) => userId !== foreman.id)
  for (const length of LENGTHS) {
    const skip_id = `bench${length}`
    sendMessage(world, foreman.id, 'report', {
      company_id: QINGLING,
      skip_id,
      name: nameOf(length),
      icon_url: 'icon-fund-management',
      is_read: 1,
    })
    const data = Array.from({ length }, (_, index) => ({
      id: String(index),
      element: 'Pillar',
      ...chartOption,
    }))
    const body = JSON.stringify({ code: 1, msg: '', data })
    // The pattern has to match the whole address, so the one that ends in bench3 does not answer
    // for bench30.
    await page.route(`**/report/info?*${skip_id}`, (route) =>
      route.fulfill({ contentType: 'application/json', body }),
    )
  }
}

/** One screen after the other, to the end. */
async function scrollThrough(page: Page): Promise<void> {
  await page.evaluate(async (top) => {
    const view = document.querySelector(`:is(${top}) .scroll-view`)
    // Less than 1 px to go counts as the end, since scroll positions may be fractions. A view of
    // 600 px over 1000 px takes ten steps of 40.
    while (view && view.scrollTop + view.clientHeight < view.scrollHeight - 1) {
      view.scrollBy(0, 40)
      await new Promise(requestAnimationFrame)
    }
  }, TOP)
}

export async function measureReports({ browser, app, chartFloor, repeat }: Bench): Promise<Row[]> {
  const [{ page, devTools, close }, bare] = [await openPhone(browser), await openPhone(browser)]
  await signIn(page, app, foreman)
  await sendReports(page, app.world)
  await page.goto(app.url, { waitUntil: 'networkidle' })
  await page.getByRole('button', { name: /^报表/ }).tap()
  await page.getByRole('tab', { name: '已查阅' }).tap()
  await bare.page.goto(chartFloor.url)

  async function back() {
    await page.locator(TOP).getByRole('button', { name: '返回' }).tap()
    await page.locator(TOP).getByRole('tab', { name: '已查阅' }).waitFor()
    await rest()
  }
  // The name of a series stands in the first chart's legend.
  async function timeOf(length: number): Promise<number> {
    await rest()
    const { whole } = await timeOpening(page, nameOf(length), '收款', '收款')
    await rest()
    return whole
  }

  const opening = await repeat(async () => {
    const few = await timeOf(3)
    await back()
    const many = await timeOf(30)
    // The long report is still open here, so scrolling has to come before the way back.
    const scrolling = await longestPause(page, () => scrollThrough(page))
    await back()
    const one = await longestPause(bare.page, () => bare.page.getByRole('button').tap())
    return { few, many, scrolling, one }
  })

  async function usageAfter(openings: number) {
    for (let count = 0; count < openings; count++) {
      await timeOpening(page, nameOf(6), '收款', '收款')
      await move(page, '返回')
    }
    await rest()
    return usageOf(devTools)
  }
  // Ten openings come before the first reading, so that what is built once does not count as
  // growth; 90 more follow before the second.
  const before = await usageAfter(10)
  const after = await usageAfter(90)
  await bare.close()
  await close()
  return [
    {
      name: 'A report of 30 charts, and of 3',
      value: opening.many,
      unit: 'ms',
      floor: opening.few,
      limit: 1.3,
    },
    {
      name: '  worst pause while it is scrolled',
      value: opening.scrolling,
      unit: 'ms',
      floor: opening.one,
      limit: 1.5,
    },
    ...usageRows('100 reports', before, after),
  ]
}

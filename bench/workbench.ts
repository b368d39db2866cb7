import type { Page } from '@playwright/test'
import { DEMO_PEOPLE } from '../service/people.ts'
import { addRecord, purchase } from '../service/areas/records/seed.ts'
import type { World } from '../service/world.ts'
import { openPhone, rest, signIn, timeOpening, TOP, type Bench, type Row } from './harness.ts'
import { countFrames, showPlainRows, timePages } from './lists.ts'

const { foreman, otherMaster } = DEMO_PEOPLE
const PAGES = 50
/** A round of the list takes a quarter of a minute. */
const LIST_ROUNDS = 7

function fillCatalog(world: World, companyId: string, total: number): void {
  for (
    let count = world.applications.filter((held) => held.companyId === companyId).length;
    count < total;
    count++
  ) {
    const id = `${companyId}-${count}`
    const app_group = String((count % 4) + 1)
    world.applications.push({ ca_id: id, app_id: id, companyId, app_group, app_name: `应用${count + 1}` })
  }
}

/** The page has no arrow, and gets its place in the history only after a touch. */
async function leaveWorkbench(page: Page): Promise<void> {
  await page.getByRole('heading', { name: '工作台' }).tap()
  await page.goBack().then(rest)
}

export async function measureWorkbench({ browser, developer, floor, repeat }: Bench): Promise<Row[]> {
  const { world } = developer
  const [large, small, plain] = [await openPhone(browser), await openPhone(browser), await openPhone(browser)]
  const back = (page: Page) => page.locator(TOP).getByRole('button', { name: '返回' }).tap().then(rest)
  for (const [{ page }, person] of [
    [large, foreman],
    [small, otherMaster],
  ] as const) {
    await signIn(page, developer, person)
    await page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
    // The first time brings the page's files and the user.
    await page.getByRole('button', { name: '工作台' }).tap()
    await leaveWorkbench(page)
  }

  fillCatalog(world, '11', 300)
  world.applications = world.applications.filter(({ companyId }) => companyId !== '12')
  fillCatalog(world, '12', 20)
  async function timeWorkbench(page: Page, last: string): Promise<number> {
    const { usable } = await timeOpening(page, '工作台', '全部应用', last)
    await leaveWorkbench(page)
    return usable
  }
  const catalog = await repeat(async () => ({
    few: await timeWorkbench(small.page, '应用20'),
    many: await timeWorkbench(large.page, '应用300'),
  }))

  await small.close()

  world.records = []
  for (let count = 0; count < PAGES * 10; count++)
    addRecord(world, { ...purchase(`材料${count}号`, '安全网', 1, '202'), by: '203' })
  await plain.page.goto(floor.url)
  await showPlainRows(plain.page, PAGES * 10, 130)
  const { page } = large
  await page.getByRole('button', { name: '工作台' }).tap()
  const list = await repeat(async () => {
    await page.locator(TOP).getByRole('button', { name: '采购申请' }).first().tap()
    await page.getByRole('tab', { name: '全部申请' }).tap()
    await page.locator(TOP).getByRole('article').first().waitFor().then(rest)
    const times = await timePages(page, PAGES)
    await rest()
    const frames = { frames: await countFrames(large), plainFrames: await countFrames(plain) }
    await back(page)
    return { ...frames, second: times[0] ?? NaN, last: times.at(-1) ?? NaN }
  }, LIST_ROUNDS)
  await Promise.all([large, plain].map(({ close }) => close()))

  return [
    { name: '300 applications, against 20', value: catalog.many, unit: 'ms', floor: catalog.few, limit: 2 },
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

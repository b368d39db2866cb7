import type { Page } from '@playwright/test'
import { addPart, addWork, type Construction } from '../service/areas/construction/world.ts'
import { DEMO_PEOPLE } from '../service/people.ts'
import type { World } from '../service/world.ts'
import { openPhone, rest, signIn, timeOpening, TOP, type Bench, type Row } from './harness.ts'
import { countFrames, showPlainRows } from './lists.ts'

const [RESIDENCE, MANY, FEW] = ['XM1102', 'XM1103', 'XM1104']
const MANY_PARTS = 2000
/** The height of a card, in px. */
const CARD = 135
/** What a finger scrolls within a frame, in px. */
const FINGER = 60

const userId = DEMO_PEOPLE.foreman.id
const PLAN = { acreage: 10, plan_start_time: '2026-01-01', plan_finish_time: '2026-12-31' }

function replaceParts(world: World, project_sn: string, type: Construction['type'], length: number): void {
  const construction: Construction = { project_sn, type, types: [], parts: [] }
  for (let index = 0; index < length; index++) {
    const [room, floor] = [index % 4, Math.floor(index / 4) % 25]
    const place = {
      area_name: `${Math.floor(index / 100) + 1}栋`,
      area_second: '一单元',
      area_third: `${floor + 1}楼`,
      area_four: `${floor + 1}0${room + 1}室`,
    }
    const names = type === 'custom' ? { area_name: `部位${index + 1}号` } : place
    const part = addPart(world, construction, { ...names, area_type: index % 2 ? 'A户型' : 'B户型', userId })
    addWork(world, part, { sub_name: '砌体工程', ...PLAN })
  }
  world.constructions = [
    ...world.constructions.filter((held) => held.project_sn !== project_sn),
    construction,
  ]
}

/** How long the server took over the filters and the parts. */
function serverTime(page: Page): Promise<number> {
  return page.evaluate(() => {
    const entries = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    const own = entries.filter(({ name }) => /project_progress\/(search|list)_home/.test(name))
    performance.clearResourceTimings()
    return own.reduce((sum, { requestStart, responseStart }) => sum + responseStart - requestStart, 0)
  })
}

/** The longest that a tap would have to wait within the next second. */
function longestPause(page: Page): Promise<number> {
  return page.evaluate(async () => {
    let longest = 0
    for (const end = performance.now() + 1000; performance.now() < end;) {
      const asked = performance.now()
      await new Promise((resolve) => setTimeout(resolve))
      longest = Math.max(longest, performance.now() - asked)
    }
    return longest
  })
}

/** The ms from a tap until the counters of the marked parts have changed on the screen. */
function timeMark(page: Page, name: string): Promise<number> {
  return page.evaluate(
    async ([top, text]) => {
      const page = document.querySelector(top)
      const counters = () => page?.querySelector('.counters')?.textContent
      const button = [...(page?.querySelectorAll('button') ?? [])].find(
        (node) => node.textContent.trim() === text,
      )
      await painted()
      const before = counters()
      const start = performance.now()
      button?.click()
      do await painted()
      while (counters() === before && performance.now() < start + 10_000)
      return performance.now() - start
    },
    [TOP, name] as const,
  )
}

/** A new work whose further parts are being chosen. */
async function openChoice({ browser, developer }: Bench, rooms: number) {
  replaceParts(developer.world, RESIDENCE, 'residence', rooms)
  const phone = await openPhone(browser)
  const tap = (name: string) => phone.page.locator(TOP).getByRole('button', { name }).first().tap()
  await signIn(phone.page, developer, DEMO_PEOPLE.foreman)
  await phone.page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
  for (const name of ['施工部位', '% 101室', '增加分项']) await tap(name)
  await phone.page.locator(TOP).getByRole('switch').tap()
  await phone.page.locator(TOP).locator('.counters').waitFor()
  return phone
}

export async function measureConstruction(bench: Bench): Promise<Row[]> {
  const { browser, developer, floor } = bench
  replaceParts(developer.world, MANY, 'custom', MANY_PARTS)
  replaceParts(developer.world, FEW, 'custom', 20)
  const [phone, plain] = [await openPhone(browser), await openPhone(browser)]
  const { page } = phone
  await signIn(page, developer, DEMO_PEOPLE.foreman)
  await page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
  await plain.page.goto(floor.url)
  await showPlainRows(plain.page, MANY_PARTS, CARD)

  async function open(button: string) {
    const { usable } = await timeOpening(page, button, '部位1号', '部位1号')
    const times = { usable: usable - (await serverTime(page)), pause: await longestPause(page) }
    if (button === '自定义部位')
      Object.assign(times, {
        frames: await countFrames(phone, FINGER),
        plain: await countFrames(plain, FINGER),
      })
    await page.locator(TOP).getByRole('button', { name: '返回' }).tap().then(rest)
    return times as typeof times & { frames: number; plain: number }
  }
  const list = await bench.repeat(async () => {
    const { usable: few } = await open('没有部位')
    return { few, ...(await open('自定义部位')) }
  }, 11)
  await Promise.all([phone, plain].map(({ close }) => close()))

  const [small, large] = [await openChoice(bench, 50), await openChoice(bench, 5000)]
  /** Marks them, and takes the marks away again for the next round. */
  async function timeMarking({ page }: typeof small, name: string): Promise<number> {
    const time = await timeMark(page, name)
    await timeMark(page, name)
    return time
  }
  const marks = await bench.repeat(async () => ({
    typeFew: await timeMarking(small, 'A户型'),
    typeMany: await timeMarking(large, 'A户型'),
    allFew: await timeMarking(small, '全选'),
    allMany: await timeMarking(large, '全选'),
  }))
  await Promise.all([small, large].map(({ close }) => close()))

  return [
    { name: '2000 parts, against 20', value: list.usable, unit: 'ms', floor: list.few, limit: 1.3 },
    { name: '2000 parts: longest pause later', value: list.pause, unit: 'ms', floor: list.usable, limit: 1 },
    { name: '2000 parts: frames for 300 steps', value: list.frames, unit: '', floor: list.plain, limit: 1.3 },
    {
      name: 'A type of 5000 rooms, against 50',
      value: marks.typeMany,
      unit: 'ms',
      floor: marks.typeFew,
      limit: 2,
    },
    {
      name: 'All of 5000 rooms, against 50',
      value: marks.allMany,
      unit: 'ms',
      floor: marks.allFew,
      limit: 2,
    },
  ]
}

/*
 * Times the way from a project in the list to its figures, checks what a hundred rounds through
 * the project's tabs leave behind, and measures a list of 200 projects. The first two come before
 * fillProjects lengthens the list; the list phones opened afterwards load the long one. Times and
 * frames have a floor taken in the same round: an empty page, the second page of the list, or
 * plain rows.
 */
import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, QINGLING } from '../service/people.ts'
import type { World } from '../service/world.ts'
import { openPhone, rest, signIn, timeOpening, TOP, type Bench, type Row } from './harness.ts'
import { countFrames, showPlainRows, timePages } from './lists.ts'
import { move, openEmptyPage, usageOf, usageRows } from './moves.ts'

const PAGES = 20
const PROJECT = '云杉路综合管廊'
/** A round of the list takes a while. */
const LIST_ROUNDS = 7

/**
 * Copies the company's first unfinished project until 200 are held: with 3 there, 197 copies get
 * the numbers XM11100 to XM11296. With none there, nothing is added, and a second call adds none
 * either.
 */
function fillProjects(world: World): void {
  const held = world.projects.filter(({ companyId, finishedOn }) => companyId === QINGLING && !finishedOn)
  const added = held.slice(0, 1).flatMap((project) =>
    Array.from({ length: PAGES * 10 - held.length }, (_, index) => ({
      ...project,
      sn: `XM11${index + 100}`,
      title: `${index + 1}号项目`,
    })),
  )
  world.projects.push(...added)
}

async function openProjects(page: Page) {
  await page.getByRole('tab', { name: '项目' }).tap()
  await page.locator(TOP).getByRole('article').first().waitFor().then(rest)
}

/** Opens each tab so many times. A finger would take a quarter of an hour. */
async function turnTabs(page: Page, rounds: number) {
  await page.evaluate(
    async ([top, last]) => {
      const tabs = [...document.querySelectorAll<HTMLElement>(`:is(${top}) [role=tab]`)]
      for (let count = 0; count < last; count++)
        for (const tab of tabs) {
          tab.click()
          // One paint comes before the first look, as the figure of the tab before may still be
          // there.
          do await painted()
          while (!document.querySelector(`:is(${top}) [role=figure]`))
        }
    },
    [TOP, rounds] as const,
  )
  await rest()
}

export async function measureProjects(bench: Bench): Promise<Row[]> {
  const { browser, developer, floor } = bench
  const phone = await openPhone(browser)
  const { page, devTools } = phone
  await signIn(page, developer, DEMO_PEOPLE.master)
  await page.goto(developer.url, { waitUntil: 'networkidle' })
  await openProjects(page)

  const small = await openEmptyPage(bench)
  const opening = await bench.repeat(async () => {
    const times = { small: await rest().then(() => move(small.page, 'small')), figures: 0 }
    await move(small.page, '返回').then(rest)
    times.figures = (await timeOpening(page, PROJECT, '项目归属', '项目归属')).usable
    await page.locator(TOP).getByRole('button', { name: '返回' }).tap().then(rest)
    return times
  })
  await small.close()

  await page.getByRole('button', { name: `${PROJECT} 编号` }).tap()
  await page.locator(TOP).getByRole('tab').first().waitFor()
  // The engine compiles what runs often for about sixty rounds.
  await turnTabs(page, 70)
  const before = await usageOf(devTools)
  await turnTabs(page, 100)
  const after = await usageOf(devTools)
  await phone.close()

  fillProjects(developer.world)
  const plain = await openPhone(browser)
  await plain.page.goto(floor.url)
  const list = await bench.repeat(async () => {
    // A fresh phone each round, since the last one has already loaded its further pages.
    const listPhone = await openPhone(browser)
    const { page: listPage, close } = listPhone
    await signIn(listPage, developer, DEMO_PEOPLE.master)
    await listPage.goto(developer.url, { waitUntil: 'networkidle' })
    await openProjects(listPage)
    const height = (await listPage.locator(TOP).getByRole('article').first().boundingBox())?.height ?? 0
    const times = await timePages(listPage, PAGES)
    await rest()
    // Plain rows as high as the first real card give both lists about the same length to scroll.
    await showPlainRows(plain.page, PAGES * 10, height)
    const frames = { frames: await countFrames(listPhone), plainFrames: await countFrames(plain) }
    await close()
    // The first page is there on opening, so the first time belongs to page 2 and the last to page
    // 20. NaN keeps a missing time from passing for 0 ms.
    return { ...frames, second: times[0] ?? NaN, last: times.at(-1) ?? NaN }
  }, LIST_ROUNDS)
  await plain.close()

  return [
    {
      name: 'Tap on a project to its figures',
      value: opening.figures,
      unit: 'ms',
      floor: opening.small,
      limit: 3,
    },
    {
      name: 'Page 20 of projects, against page 2',
      value: list.last,
      unit: 'ms',
      floor: list.second,
      limit: 1.5,
    },
    {
      name: '200 projects: frames for 300 steps',
      value: list.frames,
      unit: '',
      floor: list.plainFrames,
      limit: 1.1,
    },
    ...usageRows('100 rounds of tabs', before, after),
  ]
}

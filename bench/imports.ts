// The import of a large project: 30 buildings with 272 rooms each, and 20 works.
import type { Locator } from '@playwright/test'
import { DEMO_PEOPLE } from '../service/people.ts'
import { openPhone, rest, signIn, SLOWDOWN, TOP, type Bench, type Row } from './harness.ts'

const EMPTY = 'XM1104'
/**
 * 34 floors of 8 households make 272 rooms a building, so 30 buildings hold 8,160. The names of
 * the rows spell out the 30, so the two change together.
 */
const [BUILDINGS, FLOORS, HOUSEHOLDS, WORKS] = [30, 34, 8, 20]

/** The ms from a tap until what it changes has been painted. All of it changes at once. */
function timeTap(button: Locator): Promise<number> {
  // The clock and the click both run in the page, so the driver's round trips and its slowed
  // actions are not counted.
  return button.evaluate(async (node: HTMLElement) => {
    await painted()
    const start = performance.now()
    node.click()
    await painted()
    return performance.now() - start
  })
}

async function openImport({ browser, developer }: Bench) {
  const phone = await openPhone(browser)
  const { page, devTools } = phone
  // A locator is looked up anew at each use, so the helpers act on whatever matches TOP at that
  // moment. `tap` takes the last match, whereas `timeTap` needs `button` to match exactly one.
  const screen = page.locator(TOP)
  const button = (name: string) => screen.getByRole('button', { name, exact: true })
  const tap = (name: string) => button(name).last().click()
  const fill = (label: string, text: string | number) =>
    screen.getByLabel(label, { exact: true }).fill(String(text))

  async function choose(opener: string, entry: string) {
    await screen.getByRole('button', { name: opener }).click()
    const sheet = page.getByRole('dialog').last()
    await sheet.getByRole('button', { name: entry, exact: true }).click()
    // Confirming before the column has settled could take the entry selected earlier.
    await sheet.locator('.van-picker-column__item--selected').filter({ hasText: entry }).waitFor()
    await sheet.getByRole('button', { name: '确定' }).click()
    // The next call takes the last dialog, which must not be this one while it closes.
    await sheet.waitFor({ state: 'hidden' })
  }

  await signIn(page, developer, DEMO_PEOPLE.foreman)
  await page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
  for (const name of ['没有部位', '一键导入', '精装修', '下一步']) await tap(name)
  return {
    ...phone,
    button,
    tap,
    fill,
    choose,
    /** Nobody need wait for what is only typed to be measured later. */
    slowDown: (rate: number) => devTools.send('Emulation.setCPUThrottlingRate', { rate }).then(rest),
  }
}

type ImportPhone = Awaited<ReturnType<typeof openImport>>

async function build({ tap, fill, choose, slowDown }: ImportPhone, buildings: number): Promise<void> {
  await slowDown(1)
  await tap('增加户型')
  // The entries come in the order written: 户型1 is followed by another type, 大户型 ends the form. The
  // rooms are given these names below.
  for (const [name, next] of Object.entries({ 户型1: '继续增加', 大户型: '保存' })) {
    await fill('户型名称', name)
    await tap(next)
  }
  for (let number = 1; number <= buildings; number++) {
    await tap('增加楼栋')
    await fill('楼栋名称', number)
    if (number > 1) {
      // Buildings 2 to 30 copy the first, which is therefore filled in and saved before them.
      await choose('选择复制楼栋', '第1栋')
    } else {
      await fill('本栋单元数量', 1)
      await fill('一单元总层数', FLOORS)
      await fill('一单元每层户数', HOUSEHOLDS)
      // Odd rooms get 户型1 and even ones 大户型, four of each. The fixed 0 in the label fits numbers
      // up to 9.
      for (let household = 1; household <= HOUSEHOLDS; household++)
        await choose(`一单元0${household}室`, household % 2 ? '户型1' : '大户型')
    }
    await tap('保存')
  }
}

/** From the second step to the fourth, with nothing left to fill in. */
async function plan({ tap, fill, page, slowDown }: ImportPhone): Promise<void> {
  await slowDown(1)
  const time = page.locator(TOP).getByRole('button', { name: '的计划时间' })
  const calendar = page.getByRole('dialog')
  await tap('下一步')
  // `count` does not wait, and would give 0 while the step is still opening.
  await time.first().waitFor()
  while ((await time.count()) < WORKS) {
    await tap('增加分项')
    // Read after the tap, so it is the number of the work just added: with 5 there before, 第6个分项
    // becomes 工序6.
    const number = await time.count()
    await fill(`第${number}个分项`, `工序${number}`)
  }
  for (const work of await time.all()) {
    await work.click()
    // Playwright refuses to click on several matches, so the calendar may show just one 10th and
    // one 15th.
    for (const day of [/^10/, /^15/])
      await calendar.locator('.van-calendar__day').filter({ hasText: day }).click()
    await calendar.getByRole('button', { name: '确认' }).click()
    await calendar.waitFor({ state: 'hidden' })
  }
  await tap('下一步')
  for (const load of await page.locator(TOP).getByLabel('的工程量').all()) await load.fill('0.7')
  await tap('应用到其他户型')
  await tap('保存')
  await slowDown(SLOWDOWN)
}

/** Opens what holds a name, changes that, and saves. */
async function timeChange({ button, fill }: ImportPhone, opener: string, label: string, name: string) {
  // Only the two taps count. With 80 ms to open and 120 ms to save the result is 200, however long
  // the typing between them takes.
  const opening = await timeTap(button(opener))
  await fill(label, name)
  await rest()
  const saving = await timeTap(button('保存'))
  await rest()
  return opening + saving
}

export async function measureImports(bench: Bench): Promise<Row[]> {
  const { world } = bench.developer
  world.constructions = world.constructions.filter(({ project_sn }) => project_sn !== EMPTY)
  const [small, large] = [await openImport(bench), await openImport(bench)]
  const phones = [small, large]
  // Nothing is timed here, so both can be built at once. The timed rounds below take turns, lest
  // one phone slow the other.
  await Promise.all([build(small, 1), build(large, BUILDINGS)])
  for (const { page, slowDown } of phones) {
    const first = page.getByRole('region', { name: '第1栋', exact: true })
    for (const name of ['一单元', '1楼']) await first.getByRole('button', { name }).first().click()
    await slowDown(SLOWDOWN)
  }

  // Rises once a round, before either rename: round 1 turns 户型1 into 户型2, round 2 opens 编辑户型2. If
  // it skipped a number, `rename` would look for a button that does not exist.
  let round = 0
  const rename = (phone: ImportPhone) => timeChange(phone, `编辑户型${round}`, '户型名称', `户型${round + 1}`)
  const changeRooms = (phone: ImportPhone) =>
    timeChange(phone, '编辑一单元1楼的房间', '第1室的名称', `样板间${round}`)
  const changes = await bench.repeat(async () => {
    round++
    return {
      nameFew: await rename(small),
      nameMany: await rename(large),
      roomsFew: await changeRooms(small),
      roomsMany: await changeRooms(large),
    }
  })

  await Promise.all(phones.map(plan))
  async function summarise({ button, tap }: ImportPhone): Promise<number> {
    const time = await timeTap(button('下一步'))
    // This wait and the way back are not timed. They bring the phone to where the next round
    // begins.
    await button('完成').waitFor()
    await tap('上一步')
    await rest()
    return time
  }
  const summary = await bench.repeat(async () => ({
    few: await summarise(small),
    many: await summarise(large),
  }))
  for (const { close } of phones) await close()

  const row = (name: string, value: number[], floor: number[], limit: number): Row => ({
    name: `${name}, 30 buildings against 1`,
    value,
    unit: 'ms',
    floor,
    limit,
  })
  return [
    row('Summary', summary.many, summary.few, 3),
    row('Type renamed', changes.nameMany, changes.nameFew, 1.5),
    row('Floor changed', changes.roomsMany, changes.roomsFew, 1.5),
  ]
}

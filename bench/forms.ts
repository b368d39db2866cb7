import type { Page } from '@playwright/test'
import { newUser } from '../service/areas/accounts/world.ts'
import { newMember } from '../service/areas/companies/world.ts'
import { DEMO_PEOPLE, JOBS, QINGLING } from '../service/people.ts'
import type { World } from '../service/world.ts'
import {
  longestPause,
  openPhone,
  rest,
  signIn,
  timeCalculation,
  timeKeystroke,
  timeOpening,
  TOP,
  type Bench,
  type Row,
} from './harness.ts'

const MEMBERS = 5000

function addMembers(world: World): void {
  for (let count = 0; count < MEMBERS; count++) {
    const id = `9${count}`
    world.users.push(
      newUser({ id, phone: id, username: `${'赵钱孙李'.charAt(count % 4)}工${count}`, password: '' }),
    )
    // All on one level, which is the hardest for the picker.
    world.memberships.push(newMember(id, QINGLING, { jobIds: [JOBS.工长] }))
  }
}

/**
 * The ms from the tap on 长表单 until its first field could be painted: no script is due any more, and the page is laid
 * out. How long the next frame then takes to come is chance.
 */
function timeBuilding(page: Page): Promise<number> {
  return page.evaluate(async (top) => {
    const opener = [...document.querySelectorAll('button')].find(
      (node) => node.textContent.trim() === '长表单',
    )
    await painted()
    const start = performance.now()
    opener?.click()
    do {
      await scheduler.postTask(() => document.body.getBoundingClientRect())
      if (performance.now() > start + 10_000) throw new Error('The form never showed')
    } while (!document.querySelector(top)?.textContent.includes('字段1'))
    return performance.now() - start
  }, TOP)
}

/** The ms until a long form's last field is there for somebody who has just jumped to its end. */
function timeJump(page: Page, last: string): Promise<number> {
  return page.evaluate(
    async ([top, text]) => {
      const form = document.querySelector(top)?.querySelector('.kw-form')
      await painted()
      const start = performance.now()
      do {
        form?.scrollIntoView({ block: 'end' })
        await painted()
      } while (!form?.textContent.includes(text) && performance.now() < start + 10_000)
      await painted()
      return performance.now() - start
    },
    [TOP, last] as const,
  )
}

export async function measureForms({ browser, developer, formFloor, repeat }: Bench): Promise<Row[]> {
  const [phone, floorPhone] = [await openPhone(browser), await openPhone(browser)]
  const { page } = phone
  await signIn(page, developer, DEMO_PEOPLE.master)
  await page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
  await floorPhone.page.goto(formFloor.url)

  const tap = (name: string) => page.locator(TOP).getByRole('button', { name, exact: true }).tap()
  const back = () => tap('返回').then(rest)
  const floorBack = () => floorPhone.page.getByRole('button', { name: '返回' }).tap().then(rest)
  async function dropEntries() {
    await tap('返回')
    await page.getByRole('alertdialog').getByRole('button', { name: '确认' }).tap()
    await rest()
  }

  const building = await repeat(async () => {
    const floor = await timeBuilding(floorPhone.page)
    await floorBack()
    const value = await timeBuilding(page)
    await back()
    return { floor, value }
  })

  const form = await repeat(async () => {
    const { usable: floor } = await timeOpening(floorPhone.page, '长表单', '字段1', '字段200')
    const floorKey = await timeKeystroke(floorPhone.page, 0)
    await floorBack()
    // The second screenful is drawn ahead, and the others as they come near.
    const { pause } = await timeOpening(page, '长表单', '字段1', '字段32')
    const key = await timeKeystroke(page, 0)
    const end = await rest().then(() => timeJump(page, '字段200'))
    await dropEntries()
    return { floor, floorKey, key, end, pause }
  })

  await tap('大明细表')
  await tap('打开明细')
  for (let row = 2; row <= 40; row++) await tap(`第${row}行/共40行`)
  const table = await repeat(async () => ({
    key: await timeKeystroke(page, 1),
    calculation: await timeCalculation(page, 1),
  }))
  await back()
  await dropEntries()

  addMembers(developer.world)
  const press = (selector: string, text?: string) =>
    page.evaluate(
      ([wanted = '', typed]) => {
        const node = [...document.querySelectorAll<HTMLInputElement>(wanted)].at(-1)
        if (typed === undefined) node?.click()
        else if (node) Object.assign(node, { value: typed }).dispatchEvent(new InputEvent('input'))
      },
      [selector, text],
    )
  const people = await repeat(async () => {
    const opening = await longestPause(page, async () => {
      await press('[aria-label=其他] button')
      await page.waitForFunction(() => document.querySelector('[role=checkbox]'))
    })
    const search = await longestPause(page, async () => {
      for (const text of ['工', '工1', '工12', '']) await press('input[type=search]', text).then(rest)
    })
    await back()
    return { opening, search }
  })
  await Promise.all([phone.close(), floorPhone.close()])

  const { floor, floorKey } = form
  return [
    { name: '200 fields: takes typing', ...building, unit: 'ms', limit: 1.5 },
    { name: '200 fields: a jump to the last', value: form.end, unit: 'ms', floor, limit: 1 },
    { name: '200 fields: longest later pause', value: form.pause, unit: 'ms', limit: 100 },
    { name: '200 fields: a keystroke', value: form.key, unit: 'ms', floor: floorKey, limit: 1.2 },
    {
      name: '200 cells and a script: a keystroke',
      value: table.key,
      unit: 'ms',
      floor: floorKey,
      limit: 1.2,
    },
    {
      name: '  until a calculated cell shows',
      value: table.calculation,
      unit: 'ms',
      floor: floorKey,
      limit: 4,
    },
    { name: '5,000 people: pause in opening', value: people.opening, unit: 'ms', limit: 100 },
    { name: '5,000 people: pause in searching', value: people.search, unit: 'ms', limit: 100 },
  ]
}

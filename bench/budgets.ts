import type { Page } from '@playwright/test'
import { addApplication } from '../service/areas/applications/seed.ts'
import { budgetChange } from '../service/areas/budgets/budgetChange.ts'
import { budgetChangeOf } from '../service/areas/budgets/seed.ts'
import { projectAt } from '../service/areas/projects/contracts.ts'
import { addRecord, type Story } from '../service/areas/records/seed.ts'
import { DEMO_PEOPLE } from '../service/people.ts'
import { openPhone, rest, signIn, timeKeystroke, timeOpening, TOP, type Bench, type Row } from './harness.ts'

const { master, foreman } = DEMO_PEOPLE
/** Has the same form, but no pages of its own. */
const ORDINARY = '普通预算变更'

const costs = (count: number) =>
  Object.fromEntries(Array.from({ length: count }, (_, index) => [`科目${index + 1}`, index + 1]))

/** How long the server took over the record. Its two requests run side by side. */
function serverTime(page: Page): Promise<number> {
  return page.evaluate(() => {
    const entries = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    const own = entries.filter(({ name }) => /companyApplication\/approve|budget_change\/edit/.test(name))
    performance.clearResourceTimings()
    return Math.max(0, ...own.map(({ requestStart, responseStart }) => responseStart - requestStart))
  })
}

export async function measureBudgets({ browser, app, repeat }: Bench): Promise<Row[]> {
  const { world } = app
  addApplication(world, {
    app_name: ORDINARY,
    app_group: '2',
    icon_url: '',
    icon_color: '',
    form: budgetChange,
  })
  const phone = await openPhone(browser)
  const { page } = phone
  await signIn(page, app, master)
  await page.goto(app.url, { waitUntil: 'networkidle' })
  await page.getByRole('button', { name: '待办事项' }).tap()

  const tap = (name: string) => page.locator(TOP).getByRole('button', { name, exact: true }).first().tap()
  const back = () => tap('返回').then(rest)

  async function timeTodo(app_name: string): Promise<number> {
    const story: Partial<Story> = { by: foreman.id, picks: { budget_check: [master.id] } }
    const change = budgetChangeOf(world, 1, { laowu: costs(60) }, story)
    addRecord(world, { ...change, app_name })
    const title = `${foreman.username}提交的${app_name}`
    await page.locator(TOP).getByRole('button', { name: title }).first().waitFor()
    await rest()
    // Both the record's rows and the button have to be there.
    const { whole } = await timeOpening(page, title, '通过', '科目1')
    const time = whole - (await serverTime(page))
    await back()
    return time
  }
  const opening = await repeat(async () => ({
    floor: await timeTodo(ORDINARY),
    value: await timeTodo('预算变更'),
  }))

  async function timeTyping(rows: number): Promise<number> {
    world.records = []
    addRecord(world, budgetChangeOf(world, 1, { laowu: costs(rows) }, { by: master.id }))
    // Entering the tab loads the list anew.
    for (const name of ['发起', '全部申请']) await page.locator(TOP).getByRole('tab', { name }).tap()
    await page.locator(TOP).getByRole('article').getByRole('button').first().tap()
    await tap('修改')
    await page.locator(TOP).getByText('科目1', { exact: true }).waitFor()
    await rest()
    const time = await timeKeystroke(page, 0)
    await tap('返回')
    await page.getByRole('alertdialog').getByRole('button', { name: '确认' }).tap()
    await rest()
    await back()
    return time
  }
  await back()
  await page.getByRole('tab', { name: '工作台' }).tap()
  await page
    .getByRole('region', { name: '全部应用' })
    .getByRole('button', { name: '预算变更', exact: true })
    .tap()
  const typing = await repeat(async () => ({ floor: await timeTyping(10), value: await timeTyping(300) }), 7)

  /** How long until the first screenful of a cost group with so many subjects. */
  async function timeSubjects(project: string): Promise<number> {
    await page.locator(TOP).getByRole('button', { name: project }).first().tap()
    await page.locator(TOP).getByRole('button', { name: '更多劳务科目' }).waitFor()
    await rest()
    const { usable } = await timeOpening(page, '更多劳务科目', '科目2', '科目2')
    await rest()
    await back()
    await back()
    return usable
  }
  for (const [place, count] of [5, 200].entries())
    addRecord(world, budgetChangeOf(world, place, { laowu: costs(count) }, { passes: Infinity }))
  await back()
  await tap('预算监控')
  const subjects = await repeat(async () => ({
    floor: await timeSubjects(projectAt(world, 0).xiangmumingcheng),
    value: await timeSubjects(projectAt(world, 1).xiangmumingcheng),
  }))
  await phone.close()
  return [
    { name: 'A budget change: until it can be decided', ...opening, unit: 'ms', limit: 1.5 },
    { name: '300 cost rows: a keystroke', ...typing, unit: 'ms', limit: 1.5 },
    { name: '200 cost subjects, against 5', ...subjects, unit: 'ms', limit: 1.5 },
  ]
}

/*
 * Times how long a page with very many people takes to open, against the same page with few.
 * openGroup and openWorkers each take a phone to the page before it, and give the app invented
 * people in place of the service's answer. timeNext then clicks, waits for a first name and goes
 * back, which leaves the phone ready for the next round. The two phones of a pair stay open
 * through their rounds, and the first pair is closed before the second is opened.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from '@playwright/test'
import { DEMO_PEOPLE } from '../service/people.ts'
import { openPhone, signIn, TOP, type Bench, type Row } from './harness.ts'

const { manager } = DEMO_PEOPLE

const times = <Item>(count: number, make: (index: number) => Item) =>
  Array.from({ length: count }, (_, index) => make(index))

const tap = (page: Page, name: string | RegExp) =>
  page.locator(TOP).getByRole('button', { name }).first().tap()
/** Until the page below has settled, the app drops a tap. */
const settle = () => sleep(1000)

/** The first opening fetches the page's file. */
async function warmUp(page: Page, opener: string): Promise<void> {
  await settle()
  await page.locator(TOP).getByText(opener).first().tap()
  await settle()
  await tap(page, '返回')
}

/** The ms from a tap until the text has been painted. */
async function timeNext(page: Page, opener: string, text: string): Promise<number> {
  await settle()
  const time = await page.evaluate(
    async ([top = '', name = '', wanted = '']) => {
      const start = performance.now()
      const buttons = [...document.querySelectorAll(`:is(${top}) button`)] as HTMLElement[]
      // A missing button is not reported here; the loop below then gives up after 10 s.
      buttons.find((node) => node.textContent.trim().startsWith(name))?.click()
      // The text must not stand on the page before the click, or the wait would end at once. The
      // top page is looked up anew each time, as the click changes which one that is.
      while (!document.querySelector(top)?.textContent.includes(wanted)) {
        // This is the browser's own timer. Looking every 5 ms can add about that much to the time.
        await new Promise((resolve) => setTimeout(resolve, 5))
        if (performance.now() - start > 10_000) throw new Error(`${wanted} never showed`)
      }
      await painted()
      return performance.now() - start
    },
    [TOP, opener, text],
  )
  await tap(page, '返回')
  return time
}

/** Answers in place of the service, whose own time does not count. */
async function answer(page: Page, path: string, data: unknown): Promise<void> {
  const body = JSON.stringify({ code: 1, msg: '', data })
  await page.route(`**${path}?*`, (route) => route.fulfill({ contentType: 'application/json', body }))
}

/** A group's editor, from which its members are opened. */
async function openGroup({ browser, developer }: Bench, departments: number, people: number) {
  const phone = await openPhone(browser)
  const { page } = phone
  await signIn(page, developer, manager)
  const group = developer.world.attendPlans.at(-1)?.groups[0]
  // Has to be in place before the app asks for the group. Both sizes make departments of 20: 2000
  // people in 100, and 100 in 5. The numbers should divide evenly, as a fraction of a person is
  // cut off.
  await answer(page, '/application/attend/group_info', {
    ...group,
    shift_list: [],
    group_user: times(departments, (index) => ({
      depart_id: `d${index}`,
      depart_name: `第${index}部门`,
      isJoin: 1,
      child: times(people / departments, (at) => ({
        user_id: `${index}-${at}`,
        username: `员工${index}之${at}`,
      })),
    })),
  })
  await page.goto(developer.url, { waitUntil: 'networkidle' })
  await page.getByRole('tab', { name: '工作台' }).tap()
  await tap(page, '考勤打卡')
  await page.getByRole('tab', { name: '设置' }).tap()
  await tap(page, group?.group_name ?? '')
  // The total shows that the invented answer has arrived.
  await page.locator(TOP).getByText(`共${people}人`).waitFor()
  await warmUp(page, `共${people}人`)
  return phone
}

/** A project's page about its workers, from which they are opened. */
async function openWorkers({ browser, developer }: Bench, teams: number, workers: number) {
  const phone = await openPhone(browser)
  const { page } = phone
  await signIn(page, developer, manager)
  // All workers share one trade, whose button is awaited below and later clicked by timeNext. 50
  // workers in 5 teams make 10 entries each; 1000 in 30 make 34, as the division is rounded up.
  const team = (index: number) => ({
    labor_team_id: `t${index}`,
    labor_team_name: `第${index}班组`,
    work_num: workers / teams,
    total_num: workers / teams,
    data: times(Math.ceil(workers / teams), (at) => ({
      id: `${index}-${at}`,
      username: `工人${index}之${at}`,
      phone: '13900000000',
      sex: 1,
      labor_type: '钢筋工',
      work_status: 2,
    })),
  })
  await answer(page, '/api/labor_user/user', times(teams, team))
  await page.goto(developer.url, { waitUntil: 'networkidle' })
  await page.getByRole('tab', { name: '项目' }).tap()
  await tap(page, '云杉路综合管廊')
  await tap(page, /劳务队伍/)
  await page
    .locator(TOP)
    .getByRole('button', { name: /^钢筋工/ })
    .waitFor()
  return phone
}

export async function measureRules(bench: Bench): Promise<Row[]> {
  const [large, small] = [await openGroup(bench, 100, 2000), await openGroup(bench, 5, 100)]
  // Large and small take turns within a round, so that both meet much the same state of the
  // machine.
  const members = await bench.repeat(async () => ({
    value: await timeNext(large.page, '共2000人', '员工0之0'),
    floor: await timeNext(small.page, '共100人', '员工0之0'),
  }))
  await Promise.all([large, small].map(({ close }) => close()))

  const [many, few] = [await openWorkers(bench, 30, 1000), await openWorkers(bench, 5, 50)]
  const workers = await bench.repeat(async () => ({
    value: await timeNext(many.page, '钢筋工', '工人0之0'),
    floor: await timeNext(few.page, '钢筋工', '工人0之0'),
  }))
  await Promise.all([many, few].map(({ close }) => close()))
  return [
    { name: '2000 members of a group', ...members, unit: 'ms', limit: 2 },
    { name: '1000 workers in 30 teams, against 50', ...workers, unit: 'ms', limit: 2 },
  ]
}

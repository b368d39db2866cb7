import type { Page } from '@playwright/test'
import { newGroup, newShift } from '../service/areas/attendance/seed.ts'
import type { HeldShift } from '../service/areas/attendance/world.ts'
import type { TestServer } from '../service/testServer.ts'
import type { World } from '../service/world.ts'
import { timeOf } from '../src/lib/time.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'

const { foreman } = DEMO_PEOPLE
const CLOCK = '/application/attend/clock'

/** The foreman works on this shift every day, and nobody has clocked in yet. */
function setShift(world: World, shift: HeldShift): void {
  const groups = [newGroup(world, '工程部考勤组', [foreman], shift)]
  world.attendPlans = [{ companyId: '11', from: '2026-01-01', groups, shifts: [shift], rules: [] }]
  world.punches = []
}

/** On the phone and at the service. The timers do not notice, as in a phone that was locked. */
async function setTime(page: Page, { world }: TestServer, text: string): Promise<void> {
  const offset = timeOf(text) - Date.now()
  world.now = () => Date.now() + offset
  await page.clock.setSystemTime(timeOf(text))
}

async function openClock(app: App, person = foreman) {
  await app.startAs(person)
  await app.tab('工作台').click()
  await app.button('考勤打卡').first().click()
  await expect(app.heading(person.username)).toBeVisible()
}

/** The big button, by what it offers. */
const punch = (app: App, label: string) => app.row(new RegExp(`^${label} ?\\d\\d:\\d\\d:\\d\\d`))

test('one tap clocks in, and a second one at once is refused', async ({ app, page, server }) => {
  setShift(server.world, newShift(server.world, '白班', '08:30-17:30'))
  await page.clock.install({ time: timeOf('2026-05-20 08:20') })
  await setTime(page, server, '2026-05-20 08:20')
  await openClock(app)
  await expect(app.screen).toContainText('云杉路88号')
  await punch(app, '上班打卡').dblclick()
  await expect(app.toast).toContainText('打卡成功')
  await expect(app.screen).toContainText(/08:2\d ?已打卡/)
  await punch(app, '下班打卡').click()
  await expect(app.toast).toContainText('操作过于频繁')
  expect(server.requests(CLOCK)).toHaveLength(1)
  expect(server.requests(CLOCK)[0]?.fields).toMatchObject({
    is_late: 0,
    type: 1,
    number: 1,
    from_type: 'start',
  })
})

import type { Page } from '@playwright/test'
import { approvers } from '../service/areas/applications/forms/fields.ts'
import { DEMO_PEOPLE } from '../service/people.ts'
import { addRecord } from '../service/areas/records/seed.ts'
import type { World } from '../service/world.ts'
import { fieldsOf } from '../src/features/developer/benchFields.ts'
import { openPhone, rest, signIn, timeOpening, TOP, type Bench, type Row } from './harness.ts'

const { master, foreman } = DEMO_PEOPLE
const APP_NAME = '结算申请'

/** 30 fields that the approver may all change, and 10 nodes, of which every third has two people. */
function addApplication(world: World): void {
  const table_field = fieldsOf(30)
  const flow = Array.from({ length: 9 }, (_, index) =>
    approvers(`n${index}`, `审批${index}`, {
      act_type: 'or',
      jobs: index % 3 ? ['总经理'] : ['总经理', '财务经理'],
    }),
  )
  const approversEdit = table_field.map(({ field_sign }) => field_sign)
  const form = { app_type: 2 as const, table_field, flow, approversEdit, head: {}, searchedBy: [] }
  world.applications.push({ ca_id: 'bench', app_id: 'bench', app_name: APP_NAME, companyId: '11', form })
}

/** How long the server took over the last record. */
function serverTime(page: Page): Promise<number> {
  return page.evaluate(() => {
    const entries = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    const last = entries.filter(({ name }) => name.endsWith('/companyApplication/approve')).at(-1)
    performance.clearResourceTimings()
    return last ? last.responseStart - last.requestStart : 0
  })
}

export async function measureApproval({ browser, developer, repeat }: Bench): Promise<Row[]> {
  const [phone, bare] = [await openPhone(browser), await openPhone(browser)]
  addApplication(developer.world)
  await signIn(bare.page, developer, foreman)
  await bare.page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
  await signIn(phone.page, developer, master)
  await phone.page.goto(developer.url, { waitUntil: 'networkidle' })
  await phone.page.getByRole('button', { name: '待办事项' }).tap()

  const back = (page: Page) => page.locator(TOP).getByRole('button', { name: '返回' }).tap().then(rest)

  const { floor, value } = await repeat(async () => {
    const { usable } = await timeOpening(bare.page, '短表单', '字段1', '字段30')
    await back(bare.page)
    addRecord(developer.world, { app_name: APP_NAME, by: foreman.id, main: {} })
    await rest()
    const opening = await timeOpening(phone.page, `${foreman.username}提交的${APP_NAME}`, '通过', '结束审批')
    const times = { floor: usable, value: opening.usable - (await serverTime(phone.page)) }
    await back(phone.page)
    return times
  })
  await Promise.all([phone.close(), bare.close()])
  return [{ name: 'A to-do: until it can be decided', value, unit: 'ms', floor, limit: 2 }]
}

// @vitest-environment node
import { expect, test } from 'vitest'
import type { MonitoredFigures } from '@/server/types'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import type { World } from '../../world.ts'
import { issueToken } from '../accounts/signIn.ts'
import { sum } from '../projects/books.ts'
import { addRecord } from '../records/seed.ts'
import { BUSINESS_PLAN } from './businessPlan.ts'
import { budgetChangeOf } from './seed.ts'

const { manager, master } = DEMO_PEOPLE

async function save(world: World, record: 'operate_plan' | 'budget_change', body: object) {
  const answer = await createService(world).request(`/service/application/application/${record}/save`, {
    method: 'POST',
    headers: { token: issueToken(world, manager.id).token },
    body: JSON.stringify(body),
  })
  return ((await answer.json()) as { msg: string }).msg
}

/** Saves a plan of 0.1 and 0.2 with these departments. */
function savePlan(depart: { jihuajine: string }[], own: object = {}) {
  const world = createWorld()
  const { ca_id = '' } = world.applications.find(({ app_name }) => app_name === BUSINESS_PLAN) ?? {}
  const body = {
    ca_id,
    expedite_status: 0,
    detail: { month: [{ jihuajine: '0.1' }, { jihuajine: '0.2' }], depart },
    ...{
      plan_year: '2027',
      dengjirenid: manager.id,
      dengjiren: '',
      dengjiriqi: '2027-01-01',
      shuoming: '',
      fujian: [],
    },
    flow: [{ node_id: 'plan_check', mem: [{ workNo: master.id }] }, { node_id: 'plan_head' }],
    ...own,
  }
  return save(world, 'operate_plan', body)
}

test.each([
  [[], {}, '保存成功'],
  [[{ jihuajine: '0.3' }], {}, '保存成功'],
  [[{ jihuajine: '0.31' }], {}, '计划金额与部门计划金额不一致'],
  [[{ jihuajine: '' }], {}, '计划金额不能为空'],
  [[], { plan_year: undefined }, '缺少字段计划年度'],
])('a plan with the departments %j and %j: %s', async (depart, own, msg) => {
  expect(await savePlan(depart, own)).toBe(msg)
})

test('a project has one budget change under way, or the later one would undo the other', async () => {
  const world = createWorld()
  const { ca_id, main } = addRecord(world, budgetChangeOf(world, 1, { qita: { 办公费: 1 } }))
  const detail = { labor: [], material: [], other: [] }
  const change = { ...main, ca_id, expedite_status: 0, detail, flow: [] }
  expect(await save(world, 'budget_change', change)).toBe('该项目已有预算变更正在审批')
})

test('what has been paid is the sum of its groups, whatever it was paid for', async () => {
  const world = createWorld()
  const answer = await createService(world).request('/service/api/application/budget/info', {
    method: 'POST',
    headers: { token: issueToken(world, master.id).token },
    body: JSON.stringify({ project_sn: 'XM1101', company_id: QINGLING }),
  })
  const { data } = (await answer.json()) as { data: MonitoredFigures }
  const costs = (['sub', 'labor', 'material', 'other'] as const).flatMap((group) => data[group] ?? [])
  expect(sum(costs.map(({ pay_money }) => ({ amount: String(pay_money) })))).toBe(data.common?.leijiyifujine)
})

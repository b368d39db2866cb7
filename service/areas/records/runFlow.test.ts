// @vitest-environment node
import { expect, test } from 'vitest'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { budgetChangeOf } from '../budgets/seed.ts'
import { leaveCompany } from '../companies/leaveCompany.ts'
import { findMembership } from '../companies/world.ts'
import {
  countersign,
  isDue,
  pass,
  reject,
  repeal,
  reroute,
  startFlow,
  turnsOf,
  type Turn,
} from './runFlow.ts'
import { addRecord, purchase } from './seed.ts'

const { master, manager, foreman, storekeeper, projectHead, clerk } = DEMO_PEOPLE

test('an approver has one to-do of a record that is sent again, which tells its sum, and none once it is voided', () => {
  const world = createWorld()
  world.messages = []
  const story = budgetChangeOf(world, 1, { qita: { 办公费: 1 } })
  const record = addRecord(world, { ...story, main: { ...story.main, yusuanjine: 1200.5 } })
  startFlow(world, record, { budget_check: [manager.id] })
  const open = () =>
    world.messages.filter(({ userId, record: { status } }) => userId === manager.id && status === 1)
  expect(open()).toHaveLength(1)
  expect(open()[0]?.record.content).toContainEqual(
    expect.objectContaining({ key: '预算金额', value: '1200.50' }),
  )
  repeal(world, record)
  expect(open()).toEqual([])
})

test.each([
  ['whoever has to decide now', foreman, 0, [master, manager, storekeeper, master]],
  ['whoever has to decide later', manager, 0, [foreman, storekeeper, master, master]],
  ['whoever could decide in place of the main administrator', projectHead, 3, [master]],
  ['the sender, to whom it comes back', clerk, 0, [foreman, master, foreman, manager, storekeeper, master]],
])('when %s has left the company, its main administrator stands in', (_, leaver, passes, deciders) => {
  const world = createWorld()
  const record = addRecord(world, {
    ...purchase('柱墙钢筋', '螺纹钢', 36, foreman.id),
    by: clerk.id,
    passes,
  })
  const membership = findMembership(world, leaver.id, QINGLING)
  if (membership) leaveCompany(world, membership)

  const decided: string[] = []
  for (let turn; (turn = turnsOf(world, record).find(isDue));) {
    const { id, userId } = turn.step
    const todos = world.messages.filter(({ record: todo }) => todo.run_flow_step_id === id)
    expect(todos).toMatchObject([{ userId, record: { status: 1 } }])
    const [start] = record.flow
    if (leaver === clerk && decided.length === 0 && start) reject(turn, start, '')
    else pass(turn, '')
    decided.push(userId)
  }
  expect(decided).toEqual(deciders.map(({ id }) => id))
  expect(record.status).toBe(100)
})

test('a countersign still follows its step after a rejection and a correction', () => {
  const world = createWorld()
  const record = addRecord(world, { ...purchase('柱墙钢筋', '螺纹钢', 3, foreman.id), by: clerk.id })
  const head = { node_id: 'added', step_name: '加签' }
  const whoeverIsDue = (act: (turn: Turn) => void) => turnsOf(world, record).filter(isDue).forEach(act)
  whoeverIsDue((turn) => countersign(turn, 'after', head, [manager.id], ''))
  const [start] = record.flow
  whoeverIsDue((turn) => start && reject(turn, start, ''))
  whoeverIsDue(reroute)
  expect(record.flow.slice(2).map(({ step_name }) => step_name)).toEqual([
    '重新提交',
    '现场核实',
    '加签',
    '领导审批',
    '抄送',
  ])
})

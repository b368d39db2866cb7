// @vitest-environment node
import { expect, test } from 'vitest'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { budgetChangeOf } from '../budgets/seed.ts'
import { repeal, startFlow } from './runFlow.ts'
import { addRecord } from './seed.ts'

test('an approver has one to-do of a record that is sent again, which tells its sum, and none once it is voided', () => {
  const { id: manager } = DEMO_PEOPLE.manager
  const world = createWorld()
  world.messages = []
  const story = budgetChangeOf(world, 1, { qita: { 办公费: 1 } })
  const record = addRecord(world, { ...story, main: { ...story.main, yusuanjine: 1200.5 } })
  startFlow(world, record, { budget_check: [manager] })
  const open = () =>
    world.messages.filter(({ userId, record: { status } }) => userId === manager && status === 1)
  expect(open()).toHaveLength(1)
  expect(open()[0]?.record.content).toContainEqual(
    expect.objectContaining({ key: '预算金额', value: '1200.50' }),
  )
  repeal(world, record)
  expect(open()).toEqual([])
})

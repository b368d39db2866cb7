// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { issueToken } from '../accounts/signIn.ts'
import { discard } from './savedRecords.ts'

test.each([
  ['合同登记', 100, {}, '合同编号HT-2026-001已存在'],
  ['预算变更', 0, {}, '该项目已有预算变更正在审批'],
  ['预算变更', 0, { status: 100, createdAt: Infinity }, '该项目已有更新的预算变更'],
  ['预算变更', 0, { status: 10 }, '恢复成功'],
])('of %s, a deleted record with status %i comes back beside one with %j: %s', async (...given) => {
  const [name, status, own, msg] = given
  const world = createWorld()
  const application = world.applications.find(({ app_name }) => app_name === name)
  const record = world.records.find((held) => held.ca_id === application?.ca_id && held.status === status)
  if (!record) throw new Error(`There is no ${name}`)
  discard(world, record)
  world.records.push({ ...record, id: 'other', ...own })
  const answer = await createService(world).request('/service/api/api/recycle/restore', {
    method: 'POST',
    headers: { token: issueToken(world, record.userId).token },
    body: JSON.stringify({ id: [world.recycled[0]?.id] }),
  })
  expect(await answer.json()).toMatchObject({ msg })
})

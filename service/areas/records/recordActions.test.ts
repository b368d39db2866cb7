// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { issueToken } from '../accounts/signIn.ts'

test.each<[string, number, 'foreman' | 'manager', string]>([
  ['付款申请', 100, 'foreman', '已审批通过，只能由管理员删除'],
  ['付款申请', 0, 'foreman', '删除成功'],
  ['付款申请', 100, 'manager', '删除成功'],
  // Has readers only.
  ['施工日志', 100, 'foreman', '删除成功'],
])('%s with status %i is deleted by its sender, a %s: %s', async (name, status, sender, msg) => {
  const { id: uid } = DEMO_PEOPLE[sender]
  const world = createWorld()
  const { ca_id } = world.applications.find(({ app_name }) => app_name === name) ?? {}
  const record = world.records.find((held) => held.ca_id === ca_id)
  if (!record) throw new Error(`There is no ${name}`)
  Object.assign(record, { status, userId: uid })
  const answer = await createService(world).request('/service/api/api/companyApplication/delete', {
    method: 'POST',
    headers: { token: issueToken(world, uid).token },
    body: JSON.stringify({ uid, ca_id, id: [record.id] }),
  })
  expect(((await answer.json()) as { msg: string }).msg).toContain(msg)
})

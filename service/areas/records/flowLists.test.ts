// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { issueToken } from '../accounts/signIn.ts'
import { discard } from './savedRecords.ts'

test('a deleted contract stays in the bin once its number has been given to another', async () => {
  const world = createWorld()
  const application = world.applications.find(({ app_name }) => app_name === '合同登记')
  const contract = world.records.find(({ ca_id }) => ca_id === application?.ca_id)
  if (!contract) throw new Error('There is no contract')
  discard(world, contract)
  world.records.push({ ...contract, id: 'other' })
  const answer = await createService(world).request('/service/api/api/recycle/restore', {
    method: 'POST',
    headers: { token: issueToken(world, contract.userId).token },
    body: JSON.stringify({ id: [world.recycled[0]?.id] }),
  })
  expect(await answer.json()).toMatchObject({ msg: '合同编号已存在' })
})

// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { issueToken } from '../accounts/signIn.ts'
import { findConstruction } from './world.ts'

test('of two people who import into one project, the one who began last gets it whole, and the other is told', async () => {
  const world = createWorld()
  const service = createService(world)
  async function send({ id }: { id: string }, batch: number, title: string) {
    const entry = { title, type: '室外', subItems: [] }
    const body = JSON.stringify({
      project_sn: 'XM1102',
      area_type_method: [{ title: '室外', image: '' }],
      type: 'custom',
      template_type: 'custom_common',
      batch,
      data: [entry],
    })
    const headers = { token: issueToken(world, id).token, 'content-type': 'application/json' }
    const path = '/service/api/api/project_progress/import'
    const answer = await service.request(path, { method: 'POST', headers, body })
    return ((await answer.json()) as { code: number }).code
  }
  const { master, foreman } = DEMO_PEOPLE
  const codes = [
    await send(master, 1, '围墙'),
    await send(foreman, 1, '球场'),
    await send(master, 2, '大门'),
    await send(foreman, 2, '跑道'),
  ]
  expect(codes).toEqual([1, 1, 0, 1])
  expect(findConstruction(world, 'XM1102')?.parts.map(({ area_name }) => area_name)).toEqual(['球场', '跑道'])
})

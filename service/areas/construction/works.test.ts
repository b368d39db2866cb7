// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { timeOf } from '../../../src/lib/time.ts'
import { issueToken } from '../accounts/signIn.ts'
import { manDays, sumUp, within } from './figures.ts'
import { addPart, addReport, addWork, type Construction } from './world.ts'

test('a report for many rooms, dated back, takes nothing from one that has a later report', async () => {
  const { id: userId } = DEMO_PEOPLE.foreman
  const world = { ...createWorld(), now: () => timeOf('2026-02-02 08:00') }
  const building: Construction = { project_sn: 'XM1101', type: 'custom', types: [], parts: [] }
  world.constructions = [building]
  const plan = {
    sub_name: '砌体',
    acreage: '1',
    plan_start_time: '2026-01-01',
    plan_finish_time: '2026-02-28',
  }
  function room(area_name: string) {
    const part = addPart(world, building, { area_name, userId })
    return { area_id: part.id, work: addWork(world, part, plan) }
  }
  const [own, other] = [room('201室'), room('202室')]
  addReport(world, other.work, userId, { progress_rate: 100, reporting_time: '2026-02-01' })

  const body = {
    ...plan,
    ...{ project_sn: 'XM1101', area_id: own.area_id, id: own.work.id, use_other: [other.area_id] },
    ...{ progress_rate: 70, reporting_time: '2026-01-31', images: [] },
  }
  const headers = { token: issueToken(world, userId).token, 'content-type': 'application/json' }
  const path = '/service/api/api/project_progress/report_child'
  await createService(world).request(path, { method: 'POST', headers, body: JSON.stringify(body) })
  const finished = ['2026-01', '2026-02'].map((month) => manDays(sumUp(building.parts, within(month)).finish))
  expect(finished).toEqual([0.7, 1])
})

// @vitest-environment node
import { expect, test } from 'vitest'
import type { WorkerMonth, WorkerTeam, WorkerTotals } from '@/server/types'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { timeOf } from '../../../src/lib/time.ts'
import { dayIn } from '../../world.ts'
import { issueToken } from '../accounts/signIn.ts'

function openWorkers() {
  const world = createWorld()
  const service = createService(world)
  const headers = { token: issueToken(world, DEMO_PEOPLE.master.id).token }
  const [{ sn: project_sn } = { sn: '' }] = world.projects
  world.workers = []

  async function ask(path: string, body?: object) {
    const init = { method: body ? 'POST' : 'GET', headers, body: JSON.stringify(body) }
    const answer = await service.request(`/service/api/api/${path}`, init)
    return (await answer.json()) as { code: number; msg: string; data: unknown }
  }
  return {
    world,
    /** Those whom another project's form can choose. */
    known: async () => {
      const choice = {
        company_id: QINGLING,
        uid: DEMO_PEOPLE.master.id,
        back_sign: 'labor_user',
        keyword: '',
        page: 1,
        page_size: 15,
      }
      return ((await ask('systemBack/back', choice)).data as { content: { total: number } }).content.total
    },
    save: (own: object) =>
      ask('labor_user/store', {
        project_sn,
        username: '王有福',
        phone: '13912345678',
        idcard: '330110198506120011',
        sex: 1,
        birth: '',
        daily_wage: '360',
        labor_team_id: '',
        labor_team_name: '钢筋班',
        labor_type: '钢筋工',
        work_time: '',
        leave_time: '',
        ...own,
      }),
    remove: (id = '') => ask('labor_user/del', { id }),
    /** From today on. */
    setHours: (normal_hour: string) =>
      ask('project_attend/save', { project_sn, normal_hour, enable_gps: 0, address: '', address_title: '' }),
    overtimeIn: async (month: string) => {
      const query = `project_sn=${project_sn}&month=${month}&keyword=`
      return ((await ask(`attend_total/month?${query}`)).data as WorkerMonth[]).map(
        ({ add_hour }) => add_hour,
      )
    },
    counts: async () => {
      const query = `project_sn=${project_sn}`
      const { work_num, total_num } = (await ask(`attend_total/index?${query}`)).data as WorkerTotals
      const teams = (await ask(`labor_user/user?keyword=&${query}`)).data as WorkerTeam[]
      const statuses = teams.flatMap(({ data }) => data ?? []).map(({ work_status }) => work_status)
      return [
        `${work_num}/${total_num}`,
        ...teams.map((team) => `${team.work_num}/${team.total_num}`),
        ...statuses,
      ]
    },
  }
}

test.each([
  ['next month', 30, ['1/1', '1/1', 2]],
  ['today', 0, ['0/1', '0/1', 3]],
])('who leaves %s is counted so', async (_, days, expected) => {
  const { world, save, counts } = openWorkers()
  await save({ leave_time: dayIn(world, days) })
  expect(await counts()).toEqual(expected)
})

test('one identity number is one worker, who may be saved twice and come back', async () => {
  const { world, known, save, counts } = openWorkers()
  await save({ leave_time: '2026-01-01' })
  expect((await save({})).code).toBe(1)
  expect(await counts()).toEqual(['1/1', '1/1', 2])
  expect((await save({ username: '王有财' })).msg).toContain('王有福')
  // Two people of one name are two.
  await save({ idcard: '330110199001010022' })
  expect((await save({ id: world.workers[1]?.id })).code).not.toBe(1)
  expect(await counts()).toEqual(['2/2', '2/2', 2, 2])
  expect(await known()).toBe(2)
})

test('other hours of a day count from that day on, and leave the overtime before it', async () => {
  const { world, save, setHours, overtimeIn } = openWorkers()
  await save({ work_time: '2026-05-01' })
  const { worker_no = '' } = world.workers[0] ?? {}
  const marks = { worker_no, is_repair: 0, is_anomaly: 0 } as const
  // Eleven hours, and one of rest.
  world.workerClocks = ['2026-05-19', '2026-05-20', '2026-05-21'].flatMap((day) => [
    { ...marks, day, clock_type: 'start', clock_time: '07:00' },
    { ...marks, day, clock_type: 'end', clock_time: '18:00' },
  ])
  world.now = () => timeOf('2026-05-20 08:00')
  await setHours('9')
  expect(await overtimeIn('2026-05')).toEqual([2 + 1 + 1])
  world.now = () => timeOf('2026-05-21 08:00')
  await setHours('7')
  await setHours('6')
  expect(await overtimeIn('2026-05')).toEqual([2 + 1 + 4])
})

test('a worker keeps his own hours when his identity number is corrected, and after a deletion by mistake', async () => {
  const { world, save, remove, overtimeIn } = openWorkers()
  await save({ work_time: '2026-05-01' })
  const [{ id, worker_no } = { id: '', worker_no: '' }] = world.workers
  const marks = { worker_no, day: '2026-05-20', is_repair: 0, is_anomaly: 0 } as const
  world.workerClocks = [
    { ...marks, clock_type: 'start', clock_time: '07:00' },
    { ...marks, clock_type: 'end', clock_time: '18:00' },
  ]
  const [overtime = 0] = await overtimeIn('2026-05')
  expect(overtime).toBeGreaterThan(0)
  const corrected = { idcard: '330110198506120022', work_time: '2026-05-01' }
  await save({ id, ...corrected })
  // The number that was wrong is somebody else's.
  await save({ username: '王有财' })
  expect(await overtimeIn('2026-05')).toEqual([overtime, 0])
  await remove(id)
  await save(corrected)
  expect(await overtimeIn('2026-05')).toEqual([0, overtime])
})

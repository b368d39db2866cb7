import type { BringbackResult, HiredWorker, WorkerRegistration, WorkerTeam } from '@/server/types'
import { dateText, SECOND, timeOf } from '../../../src/lib/time.ts'
import { oneOf, paged, Refusal, text, type Answers, type Call } from '../../call.ts'
import { groupBy } from '../projects/books.ts'
import { workplaceOf } from './attendance.ts'
import type { World } from '../../world.ts'
import { isOnSite, newWorker, teamIdOf, type HeldWorker } from './world.ts'

const secondsOf = (date = '') => (date ? timeOf(date) / SECOND : '')

/** As the phones get it. */
function shown(world: World, worker: HeldWorker): HiredWorker {
  const { worker_no, labor_company, create_time, update_time, reason, ...known } = worker
  return {
    ...known,
    birth: secondsOf(worker.birth),
    work_time: secondsOf(worker.work_time),
    leave_time: secondsOf(worker.leave_time),
    work_status: worker.work_status === 2 && !isOnSite(world, worker) ? 3 : worker.work_status,
  }
}

/** The worker that `id` names, for somebody who may see the workers of their project. */
function workerOf(call: Call): HeldWorker {
  const worker = call.world.workers.find(({ id }) => id === call.fields.id)
  if (!worker) throw new Refusal('该工人已被删除')
  workplaceOf({ ...call, fields: { project_sn: worker.project_sn } })
  return worker
}

/** The teams whose workers wait to be confirmed are no different from the others. */
function teamsOf(world: World, workers: HeldWorker[]): WorkerTeam[] {
  return [...groupBy(workers, ({ labor_team_name }) => labor_team_name)].map(([labor_team_name, group]) => ({
    labor_team_id: group[0]?.labor_team_id ?? '',
    labor_team_name,
    work_num: group.filter((worker) => isOnSite(world, worker)).length,
    total_num: group.length,
    data: group.map((worker) => shown(world, worker)),
  }))
}

/** What a form picks the company's known workers from. Whoever is known on several projects is listed with the last. */
export function pickWorker(call: Call, companyId: string): BringbackResult {
  const { world } = call
  const sns = world.projects.filter((held) => held.companyId === companyId).map(({ sn }) => sn)
  const known = world.workers.filter(
    ({ project_sn, work_status }) => sns.includes(project_sn) && work_status === 2,
  )
  const found = [...new Map(known.map((worker) => [worker.idcard, worker])).values()]
    .filter(({ username, phone }) => (username + phone).includes(text(call, 'keyword')))
    .map((worker) => {
      const { id, work_status, work_time, leave_time, ...person } = shown(world, worker)
      return person
    })
  const head = [
    { back_value: 'username', back_label: '姓名' },
    { back_value: 'phone', back_label: '手机号' },
    { back_value: 'idcard', back_label: '身份证号', line: 1 },
    { back_value: 'labor_team_name', back_label: '所属班组', line: 1 },
  ]
  return { head, content: { list: paged(call, found).list, total: found.length } }
}

const REQUIRED = ['username', 'phone', 'idcard', 'daily_wage', 'labor_team_name', 'labor_type'] as const

export const workerAnswers: Answers = {
  'GET /api/labor_user/user'(call) {
    const { sn } = workplaceOf(call)
    const keyword = text(call, 'keyword')
    const { labor_type } = call.fields
    const found = call.world.workers
      .filter(({ project_sn }) => project_sn === sn)
      .filter((worker) => labor_type === undefined || worker.labor_type === labor_type)
      .filter(({ username, labor_team_name, phone }) =>
        [username, labor_team_name, phone].join(' ').includes(keyword),
      )
    return { data: teamsOf(call.world, found) }
  },

  'POST /api/labor_user/store'(call) {
    const { world } = call
    const { sn, companyId } = workplaceOf(call)
    const given = Object.fromEntries(REQUIRED.map((name) => [name, text(call, name)])) as Pick<
      HeldWorker,
      (typeof REQUIRED)[number]
    >
    if (Object.values(given).some((value) => !value)) throw new Refusal('工人信息不完整')
    const named = call.fields.id === undefined ? undefined : workerOf(call)
    const hasNumber = (held: HeldWorker) => held.project_sn === sn && held.idcard === given.idcard
    const known = world.workers.find((held) => hasNumber(held) && held !== named)
    // A save whose answer was lost comes twice, and whoever has left may be registered anew.
    if (known && (named || known.username !== given.username))
      throw new Refusal(`该身份证号已属于本项目工人【${known.username}】`)
    const stored = named ?? known
    const values = {
      ...given,
      sex: oneOf(call, 'sex', [0, 1, 2]),
      birth: text(call, 'birth'),
      labor_team_id: teamIdOf(world, companyId, given.labor_team_name) ?? text(call, 'labor_team_id'),
      work_time: text(call, 'work_time') || dateText(world.now()),
      leave_time: text(call, 'leave_time') || undefined,
      // Whoever was only registered is confirmed by this.
      work_status: 2,
    } as const
    if (stored) Object.assign(stored, values)
    else {
      const back = world.deletedWorkers.find((held) => hasNumber(held) && held.username === given.username)
      world.deletedWorkers = world.deletedWorkers.filter((held) => held !== back)
      world.workers.push(back ? Object.assign(back, values) : newWorker(world, { project_sn: sn, ...values }))
    }
    return { msg: '保存成功' }
  },

  'POST /api/labor_user/del'(call) {
    const worker = workerOf(call)
    call.world.workers = call.world.workers.filter((held) => held !== worker)
    call.world.deletedWorkers.push(worker)
    return { msg: '删除成功' }
  },

  'GET /api/labor_user/user_info'(call) {
    const worker = workerOf(call)
    const { create_time, update_time, reason } = worker
    return {
      data: { ...shown(call.world, worker), create_time, update_time, reason } satisfies WorkerRegistration,
    }
  },

  'POST /api/labor_user/user_audit'(call) {
    const worker = workerOf(call)
    if (worker.work_status !== 1) throw new Refusal('该注册申请已被处理')
    const work_status = oneOf(call, 'work_status', [2, 0])
    const reason = work_status === 0 ? text(call, 'reason') : undefined
    if (reason === '') throw new Refusal('理由不可为空')
    Object.assign(worker, { work_status, reason, update_time: Math.floor(call.world.now() / SECOND) })
    return { msg: '操作成功' }
  },
}

import type { WorkerRequest } from '@/server/types'
import { SECOND, timeOf } from '../../../src/lib/time.ts'
import { oneOf, Refusal, signedInUser, text, type Answers, type Call } from '../../call.ts'
import { workplaceOf } from './attendance.ts'
import type { HeldRequest } from './world.ts'

type Kind = HeldRequest['kind']

function requestOf(call: Call, kind: Kind) {
  const request = call.world.workerRequests.find((held) => held.id === call.fields.id && held.kind === kind)
  const worker = call.world.workers.find(({ worker_no }) => worker_no === request?.clock.worker_no)
  if (!request || !worker) throw new Refusal('该申请已被删除')
  return { request, worker, project: workplaceOf({ ...call, fields: { project_sn: worker.project_sn } }) }
}

const view = (kind: Kind) => (call: Call) => {
  const { request, worker, project } = requestOf(call, kind)
  const { clock, kind: _, clock_time, ...shown } = request
  const day = timeOf(clock.day) / SECOND
  const own =
    kind === 'repair'
      ? { clock_type: clock.clock_type, clock_number: '第1次', repair_time: day }
      : { clock_time, anomaly_time: day }
  const { sn: project_sn, title: project_name } = project
  return {
    data: { ...shown, ...own, fqr: worker.username, project_sn, project_name } satisfies WorkerRequest,
  }
}

/** Agreeing makes the punch what was asked for. */
const decide = (kind: Kind) => (call: Call) => {
  const { request } = requestOf(call, kind)
  if (request.status !== 1) throw new Refusal('该申请已被处理')
  const status = oneOf(call, 'status', [100, 10])
  const reason = status === 10 ? text(call, 'reason') : undefined
  if (reason === '') throw new Refusal('理由不可为空')
  request.clock[`is_${kind}`] = status === 100 ? 2 : 3
  if (status === 100) request.clock.clock_time = request.section_time
  const handler_uname = signedInUser(call).username
  Object.assign(request, {
    status,
    reason,
    handler_uname,
    update_time: Math.floor(call.world.now() / SECOND),
  })
  return { msg: '操作成功' }
}

export const requestAnswers: Answers = {
  'GET /api/project_attend/repair': view('repair'),
  'POST /api/project_attend/repair_save': decide('repair'),
  'GET /api/project_attend/anomaly': view('anomaly'),
  'POST /api/project_attend/anomaly_save': decide('anomaly'),
}

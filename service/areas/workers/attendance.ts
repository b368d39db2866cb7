// The attendance of one project: its settings and its figures. All is counted when it is asked for.
import encodeQR from 'qr'
import type { WorkerClock, WorkerDay, WorkerDayChart, WorkerMonth, WorkerTotals } from '@/server/types'
import { dateText, HOUR, timeOf } from '../../../src/lib/time.ts'
import { BUCKET_ROOT } from '../../bucket/routes.ts'
import { oneOf, Refusal, text, type Answers, type Call } from '../../call.ts'
import { nextId, type World } from '../../world.ts'
import { grantsOf } from '../projects/rights.ts'
import { projectOf, type Project } from '../projects/world.ts'
import { hasLeft, isOnSite, workersOf, type HeldClock } from './world.ts'

const USUAL_HOURS = 8
const BREAK = 1

/** The project that the call names, for somebody who may see its workers. */
export function workplaceOf(call: Call): Project {
  const project = projectOf(call)
  if (!grantsOf(call).some(({ key }) => key === 'labor')) throw new Refusal('您没有该项目劳务的查看权限')
  return project
}

/** Neither what is only asked for nor what was refused. */
const counts = ({ is_repair }: WorkerClock) => is_repair === 0 || is_repair === 2

function hoursOf(clocks: HeldClock[]): number {
  const timeAt = (type: string) => clocks.find((held) => counts(held) && held.clock_type === type)?.clock_time
  const [start, end] = [timeAt('start'), timeAt('end')]
  if (!start || !end) return 0
  const hours = (timeOf(`2026-01-01 ${end}`) - timeOf(`2026-01-01 ${start}`)) / HOUR - BREAK
  return Math.max(Math.round(hours * 10) / 10, 0)
}

const rounded = (hours: number) => Math.round(hours * 10) / 10

/** What is beyond the hours that held on that day. */
function overtimeOf(world: World, sn: string, day: string, hours: number): number {
  const { normal_hour = USUAL_HOURS, formerHours = [] } = world.workerAttendance.get(sn) ?? {}
  const limit = formerHours.find(({ before }) => day < before)?.hours ?? Number(normal_hour)
  return Math.max(hours - limit, 0)
}

function monthRow(
  world: World,
  sn: string,
  month: string,
  { username, worker_no, labor_team_name, labor_type }: ReturnType<typeof workersOf>[number],
): WorkerMonth {
  const clocks = world.workerClocks.filter(
    (held) => held.worker_no === worker_no && held.day.startsWith(month),
  )
  const days = [...new Set(clocks.filter(counts).map(({ day }) => day))]
  const hours = days.map((day) => [day, hoursOf(clocks.filter((held) => held.day === day))] as const)
  const total_hour = rounded(hours.reduce((sum, [, of]) => sum + of, 0))
  const add_hour = rounded(hours.reduce((sum, [day, of]) => sum + overtimeOf(world, sn, day, of), 0))
  return {
    username,
    worker_no,
    labor_team_name,
    labor_type,
    total_num: days.length,
    normal_hour: rounded(total_hour - add_hour),
    total_hour,
    add_hour,
    repair_num: clocks.filter(({ is_repair }) => is_repair === 2).length,
  }
}

/** A code that no other save has had. */
function issueCode({ world, origin }: Call, sn: string): string {
  const key = `qr/${sn}-${nextId(world)}.gif`
  const content = Buffer.from(encodeQR(`${origin}/site/${key}`, 'gif', { scale: 8 }))
  world.bucket.objects.set(key, { content, type: 'image/gif' })
  return `${origin}${BUCKET_ROOT}/${key}`
}

export const attendanceAnswers: Answers = {
  'GET /api/project_attend/index'(call) {
    const { sn, title: project_name, companyId: company_id } = workplaceOf(call)
    const { formerHours, ...config } = call.world.workerAttendance.get(sn) ?? {}
    return { data: { ...config, project_name, company_id } }
  },

  'POST /api/project_attend/save'(call) {
    const { world } = call
    const { sn } = workplaceOf(call)
    const { longitude, latitude, offset, normal_hour } = call.fields
    const enable_gps = oneOf(call, 'enable_gps', [0, 1])
    if (!(Number(normal_hour) > 0 && Number(normal_hour) <= 24)) throw new Refusal('每天工作时长不正确')
    if (enable_gps && !(Number(latitude) && Number(longitude))) throw new Refusal('请设置打卡位置')
    const wx_code = issueCode(call, sn)
    const { normal_hour: hours = USUAL_HOURS, formerHours = [] } = world.workerAttendance.get(sn) ?? {}
    world.workerAttendance.set(sn, {
      formerHours: [...formerHours, { before: dateText(world.now()), hours: Number(hours) }],
      enable_gps,
      normal_hour: Number(normal_hour),
      offset: Number(offset),
      ...(latitude && longitude ? { longitude: Number(longitude), latitude: Number(latitude) } : {}),
      address: text(call, 'address'),
      title: text(call, 'address_title'),
      wx_code,
    })
    return { msg: '保存成功', data: { wx_code } }
  },

  'GET /api/attend_total/index'(call) {
    const { world } = call
    const { sn } = workplaceOf(call)
    const workers = workersOf(world, sn)
    const numbers = new Set(workers.map(({ worker_no }) => worker_no))
    const today = dateText(world.now())
    const data: WorkerTotals = {
      total_num: workers.length,
      work_num: workers.filter((worker) => isOnSite(world, worker)).length,
      clock_num: world.workerClocks.filter(({ day, worker_no }) => day === today && numbers.has(worker_no))
        .length,
    }
    return { data }
  },

  'GET /api/attend_total/day'(call) {
    const { world } = call
    const { sn } = workplaceOf(call)
    const day = text(call, 'clock_time')
    const present = new Set(
      world.workerClocks.filter((held) => held.day === day && counts(held)).map(({ worker_no }) => worker_no),
    )
    // Somebody may still work on the day on which they leave.
    const workers = workersOf(world, sn).filter(
      (worker) => (worker.work_time <= day && !hasLeft(worker, day)) || present.has(worker.worker_no),
    )
    const teams = [...new Set(workers.map(({ labor_team_name }) => labor_team_name))]
    const count = (isPresent: boolean) =>
      teams.map(
        (team) =>
          workers.filter((one) => one.labor_team_name === team && (!isPresent || present.has(one.worker_no)))
            .length,
      )
    const series = [
      { name: '工人总数', type: 'bar' as const, data: count(false) },
      { name: '出勤人数', type: 'bar' as const, data: count(true) },
    ]
    return { data: { echart: { xAxis: teams, series } } satisfies WorkerDayChart }
  },

  'GET /api/attend_total/month'(call) {
    const { world } = call
    const { sn } = workplaceOf(call)
    const month = text(call, 'month')
    return { data: workersOf(world, sn).map((worker) => monthRow(world, sn, month, worker)) }
  },

  'GET /api/attend_total/user_clock'(call) {
    const { world } = call
    const { sn } = workplaceOf(call)
    const day = text(call, 'day')
    const worker = workersOf(world, sn).find(({ worker_no }) => worker_no === call.fields.worker_no)
    if (!worker) throw new Refusal('工人不存在')
    const found = world.workerClocks.filter((held) => held.worker_no === worker.worker_no && held.day === day)
    if (found.length === 0) return { data: {} satisfies WorkerDay }
    const total_hour = hoursOf(found)
    const add_hour = rounded(overtimeOf(world, sn, day, total_hour))
    const data = found.map(({ worker_no, day: _, ...clock }) => clock)
    return { data: { data, total: { total_hour, add_hour } } satisfies WorkerDay }
  },
}

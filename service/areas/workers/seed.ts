// Two projects of each company have workers of every kind, with two months of punches and what they have asked for.
import { clockText, DAY, dateText, MINUTE, SECOND, timeOf } from '../../../src/lib/time.ts'
import { BUCKET_ROOT } from '../../bucket/routes.ts'
import { MAP_PLACES } from '../../map/places.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { sendMessage } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { administratorsOf } from '../companies/world.ts'
import type { Project } from '../projects/world.ts'
import { drawing } from '../records/seed.ts'
import { newWorker, teamIdOf, workersOf, type HeldClock, type HeldRequest, type HeldWorker } from './world.ts'

const DAYS = 60
const PHOTO = 'flow/demo/clock.svg'
const REPAIR_PAGE = '/pages/object/prj_attend/replacement'
const REGISTRATION_PAGE = '/pages/object/prj_attend/laborUserApprove'

const daysAgo = (world: World, days: number) => world.now() - days * DAY
const secondsAgo = (world: World, days: number) => Math.floor(daysAgo(world, days) / SECOND)

/** Some stay on in the evening, and everybody has a day off now and then. */
function clockIn(world: World, { worker_no }: HeldWorker, index: number): void {
  for (let ago = DAYS; ago >= 0; ago--) {
    const turn = ago + index
    if (turn % 7 === 0) continue
    const day = dateText(daysAgo(world, ago))
    const add = (clock_type: string, time: number) => {
      if (time > world.now()) return
      world.workerClocks.push({
        worker_no,
        day,
        clock_type,
        clock_time: clockText(time),
        is_repair: 0,
        is_anomaly: 0,
        address: `云杉路88号${index % 2 ? '南门' : '北门'}`,
        site_photo: turn % 3 ? '' : `${BUCKET_ROOT}/${PHOTO}`,
      })
    }
    add('start', timeOf(`${day} 06:50`) + ((turn * 7) % 25) * MINUTE)
    add('end', timeOf(`${day} 17:00`) + ((turn * 5) % 20) * MINUTE + (turn % 5 ? 0 : 120 * MINUTE))
  }
}

/** A worker asks for the missing end of a day, or for another time in place of the one that it has. */
export function askFor(
  world: World,
  kind: HeldRequest['kind'],
  { worker_no }: HeldWorker,
  ago: number,
  status: HeldRequest['status'] = 1,
): HeldRequest {
  const day = dateText(daysAgo(world, ago))
  const isHis = (held: HeldClock) =>
    held.worker_no === worker_no && held.day === day && held.clock_type === 'end'
  world.workerClocks = world.workerClocks.filter((held) => !isHis(held))
  const [made, section_time] = kind === 'repair' ? ['', '17:30'] : ['17:05', '19:30']
  const clock: HeldClock = {
    worker_no,
    day,
    clock_type: 'end',
    clock_time: kind === 'repair' || status === 100 ? section_time : made,
    is_repair: 0,
    is_anomaly: 0,
    [`is_${kind}`]: { 1: 1, 100: 2, 10: 3 }[status],
  }
  world.workerClocks.push(clock)
  const request: HeldRequest = {
    id: nextId(world),
    kind,
    clock,
    clock_time: made,
    section_time,
    bukaliyou: kind === 'repair' ? '手机没电' : '加班到七点半，只记到了五点',
    site_photo: `${BUCKET_ROOT}/${PHOTO}`,
    status,
    ...(status !== 1 && {
      handler_uname: DEMO_PEOPLE.manager.username,
      update_time: secondsAgo(world, ago - 1),
    }),
    ...(status === 10 && { reason: '当天未在现场' }),
  }
  world.workerRequests.push(request)
  return request
}

function seedProject(world: World, project: Project): void {
  const { companyId: company_id, sn: project_sn, title: name } = project
  const add = (username: string, ago: number, own: Partial<HeldWorker> = {}) => {
    const [labor_team_name, labor_type] = ['马永福钢筋班', '钢筋工']
    const work_time = dateText(daysAgo(world, ago))
    const base = { project_sn, username, labor_team_name, labor_type, work_time }
    const worker = newWorker(world, { ...base, create_time: secondsAgo(world, ago), ...own })
    world.workers.push(worker)
    return worker
  }
  const wang = add('王有福', 90, { update_time: secondsAgo(world, 89) })
  const registered = [
    add('周小满', 1, { sex: 0, work_status: 1 }),
    add('郑大勇', 1, { work_status: 1 }),
    add('冯二宝', 5, { work_status: 0, reason: '身份证号与本人不符', update_time: secondsAgo(world, 4) }),
    add('许长根', 80, { update_time: secondsAgo(world, 79), leave_time: dateText(daysAgo(world, 6)) }),
    wang,
  ]
  workersOf(world, project_sn).forEach((worker, index) => {
    if (!worker.leave_time) clockIn(world, worker, index)
  })

  // Everybody in the company has been told of this one already.
  const first = askFor(world, 'repair', wang, 2)
  for (const { record } of world.messages)
    if (record.url === REPAIR_PAGE && record.company_id === company_id && record.name === name)
      record.skip_id = first.id

  const tell = (type: string, app_name: string, title: string, url: string, skip_id: string, ago: number) => {
    const content = [{ key: '班组', value: wang.labor_team_name, is_row: 1 } as const]
    const message = { company_id, name, type, icon: type, app_name, title, url, skip_id, content }
    for (const { userId } of administratorsOf(world, company_id))
      sendMessage(world, userId, 'project', {
        ...message,
        send_time: daysAgo(world, ago),
        is_read: ago > 3 ? 1 : 0,
      })
  }
  for (const [kind, app_name, deed, ago, status] of [
    ['repair', '项目补卡', '申请补卡', 9, 100],
    ['repair', '项目补卡', '申请补卡', 16, 10],
    ['anomaly', '考勤异常', '反馈考勤异常', 3, 1],
    ['anomaly', '考勤异常', '反馈考勤异常', 10, 100],
    ['anomaly', '考勤异常', '反馈考勤异常', 17, 10],
  ] as const)
    tell(kind, app_name, `王有福${deed}`, REPAIR_PAGE, askFor(world, kind, wang, ago, status).id, ago)
  for (const { id, username, work_time } of registered) {
    const ago = Math.round((world.now() - timeOf(work_time)) / DAY)
    tell('register', '工人注册', `${username}申请注册`, REGISTRATION_PAGE, id, ago)
  }
}

export function seedWorkers(world: World): void {
  world.bucket.objects.set(PHOTO, { content: Buffer.from(drawing('#cfe3ff')), type: 'image/svg+xml' })
  for (const { id } of world.companies)
    for (const project of world.projects.filter(({ companyId }) => companyId === id).slice(0, 2))
      seedProject(world, project)
  for (const worker of world.workers) {
    const { companyId = '' } = world.projects.find(({ sn }) => sn === worker.project_sn) ?? {}
    worker.labor_team_id = teamIdOf(world, companyId, worker.labor_team_name) ?? ''
  }
  const [project] = world.projects
  const [place] = MAP_PLACES
  if (!project || !place) return
  const { name: title, address, latitude, longitude } = place
  const config = { enable_gps: 1, normal_hour: 8, offset: 200, title, address, latitude, longitude } as const
  world.workerAttendance.set(project.sn, config)
}

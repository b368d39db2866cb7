import type { HiredWorker, WorkerAttendance, WorkerClock, WorkerRequest } from '@/server/types'
import { dateText, SECOND } from '../../../src/lib/time.ts'
import { nextId, type World } from '../../world.ts'

/** Its dates are "YYYY-MM-DD". Whoever has been confirmed is on site until the day of their `leave_time`. */
export interface HeldWorker extends Omit<HiredWorker, 'birth' | 'work_time' | 'leave_time' | 'work_status'> {
  worker_no: string
  labor_company: string
  birth: string
  work_time: string
  leave_time?: string
  work_status: 0 | 1 | 2
  /** In seconds. */
  create_time: number
  update_time?: number
  reason?: string
}

export interface HeldClock extends WorkerClock {
  worker_no: string
  day: string
}

/** About a punch that is missing or wrong. */
export interface HeldRequest extends Pick<
  WorkerRequest,
  'id' | 'section_time' | 'bukaliyou' | 'site_photo' | 'status' | 'handler_uname' | 'update_time' | 'reason'
> {
  kind: 'repair' | 'anomaly'
  clock: HeldClock
  /** What the punch said when it was made. */
  clock_time: string
}

interface HeldAttendance extends WorkerAttendance {
  /** The hours of a day that held before each change, the first of all first. */
  formerHours?: { before: string; hours: number }[]
}

declare module '../../world.ts' {
  interface World {
    workers: HeldWorker[]
    /** Whoever is entered again gets their hours back. */
    deletedWorkers: HeldWorker[]
    workerClocks: HeldClock[]
    workerRequests: HeldRequest[]
    /** By the project's number. */
    workerAttendance: Map<string, HeldAttendance>
  }
}

export function newWorker(
  world: World,
  own: Pick<HeldWorker, 'project_sn' | 'username' | 'labor_team_name' | 'labor_type' | 'work_time'> &
    Partial<HeldWorker>,
): HeldWorker {
  const id = nextId(world)
  // The same people work on several projects.
  const known = world.workers.find(({ username }) => username === own.username)
  return {
    id,
    worker_no: `GR${id}`,
    phone: known?.phone ?? `139${id.padStart(8, '0')}`,
    idcard: known?.idcard ?? `33011019850612${id.slice(-4).padStart(4, '0')}`,
    sex: 1,
    birth: '1985-06-12',
    daily_wage: '360.00',
    labor_company: '余杭恒力劳务有限公司',
    labor_team_id: '',
    work_status: 2,
    create_time: Math.floor(Date.parse(own.work_time) / SECOND),
    ...own,
  }
}

/** Nothing for a team that is not among the company's. */
export const teamIdOf = (world: World, companyId: string, name: string) =>
  world.relations.find((held) => held.companyId === companyId && held.values.team_name === name)?.id

/** Those who have been confirmed, also when they have left. */
export const workersOf = (world: World, sn: string) =>
  world.workers.filter(({ project_sn, work_status }) => project_sn === sn && work_status === 2)

export const hasLeft = ({ leave_time }: HeldWorker, day: string) =>
  Boolean(leave_time) && day >= (leave_time ?? '')

export const isOnSite = (world: World, worker: HeldWorker) =>
  worker.work_status === 2 && !hasLeft(worker, dateText(world.now()))

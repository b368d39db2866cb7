// The hired workers on a project's site. They clock in outside of this app.
import type { Flag } from './common'
import type { ChartSeries } from './reports'

export interface WorkerAttendance {
  enable_gps?: Flag | '0' | '1'
  /** Hours a day. */
  normal_hour?: number | string
  project_name?: string
  company_id?: string
  /** The radius in metres. */
  offset?: number | string
  longitude?: number
  latitude?: number
  address?: string
  title?: string
  /** The picture of the workers' QR code. */
  wx_code?: string
}

export interface WorkerAttendanceForm {
  project_sn: string
  project_name: string
  enable_gps: 0 | 1
  normal_hour: string
  offset: number | string
  longitude: number | ''
  latitude: number | ''
  address: string
  address_title: string
}

export interface WorkerTotals {
  total_num?: number
  work_num?: number
  clock_num?: number
}

export interface WorkerDayChart {
  echart?: { xAxis?: string[]; series?: ChartSeries[] }
}

/** A worker's month. */
export interface WorkerMonth {
  username: string
  worker_no: string
  labor_team_name: string
  labor_type: string
  /** Days. */
  total_num: number
  /** Hours: without overtime, with it, and overtime alone. */
  normal_hour: number
  total_hour: number
  add_hour: number
  repair_num: number
}

export interface WorkerClock {
  clock_type: string
  /** "hh:mm" */
  clock_time: string
  /** 0 none, 1 asked for, 2 agreed, 3 refused. */
  is_repair: 0 | 1 | 2 | 3
  is_anomaly: 0 | 1 | 2 | 3
  address?: string
  site_photo?: string
}

/** Empty for a day without punches. */
export interface WorkerDay {
  data?: WorkerClock[]
  total?: { total_hour: number; add_hour: number }
}

/** The dates are in seconds. */
export interface HiredWorker {
  id: string
  project_sn: string
  username: string
  phone: string
  idcard: string
  /** 0 female, 1 male, 2 unknown. */
  sex: 0 | 1 | 2
  birth?: number | ''
  daily_wage: string
  labor_team_id: string
  labor_team_name: string
  labor_type: string
  work_time?: number | ''
  leave_time?: number | ''
  /** 1 registered but not confirmed, 2 on site, 3 left, 0 refused. */
  work_status: 0 | 1 | 2 | 3
}

/** The dates are "YYYY-MM-DD" or empty. */
export interface WorkerForm extends Pick<
  HiredWorker,
  | 'project_sn'
  | 'username'
  | 'phone'
  | 'idcard'
  | 'sex'
  | 'daily_wage'
  | 'labor_team_id'
  | 'labor_team_name'
  | 'labor_type'
> {
  id?: string
  birth: string
  work_time: string
  leave_time: string
}

export interface WorkerQuery {
  project_sn: string
  keyword: string
  labor_type?: string
}

export interface WorkerTeam {
  labor_team_id: string
  labor_team_name: string
  /** How many workers of the team are on site. */
  work_num: number
  total_num: number
  data?: HiredWorker[]
}

interface Decided {
  /** In seconds. */
  update_time?: number
  reason?: string
}

/** A worker asks for a missing punch, or for a wrong one to be mended. */
export interface WorkerRequest extends Decided {
  id: string
  fqr: string
  project_name: string
  project_sn: string
  /** Only for a missing punch: which punch it is, and its day in seconds. */
  clock_type?: string
  clock_number?: string
  repair_time?: number
  /** Only for a wrong punch: its day in seconds, and the time that it has. */
  anomaly_time?: number
  clock_time?: string
  /** The time that the punch should have. */
  section_time: string
  bukaliyou: string
  site_photo?: string
  /** 1 open, 100 agreed, 10 refused. */
  status: 1 | 10 | 100
  handler_uname?: string
}

export interface WorkerRegistration extends Omit<HiredWorker, 'daily_wage'>, Decided {
  daily_wage?: string
  create_time?: number
}

import { ask, change, get, write } from '../bindings'
import type {
  WorkerAttendance,
  WorkerAttendanceForm,
  WorkerDay,
  WorkerDayChart,
  WorkerForm,
  WorkerMonth,
  WorkerQuery,
  WorkerRegistration,
  WorkerRequest,
  WorkerTeam,
  WorkerTotals,
} from '../types'

type Project = { project_sn: string }
type Id = { id: string }
type Decision<Verdict> = Id & Verdict & { reason?: string }

/** A project's hired workers, and their attendance. */
export const projectAttendApi = {
  api_getConfig: get<Project, WorkerAttendance>('/api/project_attend/index', 'loading'),
  api_saveConfig: change<WorkerAttendanceForm, { wx_code: string }>('/api/project_attend/save', 'loading'),
  api_getTotals: get<Project, WorkerTotals>('/api/attend_total/index', 'loading'),
  api_getTotalsOfDay: get<Project & { clock_time: string }, WorkerDayChart>('/api/attend_total/day', 'loading'),
  api_getTotalsOfMonth: get<Project & { month: string; keyword: '' }, WorkerMonth[]>('/api/attend_total/month', 'loading'),
  api_getLaborUserDay: get<Project & { day: string; worker_no: string }, WorkerDay>('/api/attend_total/user_clock', 'loading'),
  api_getAnomaly: get<Id, WorkerRequest>('/api/project_attend/anomaly', 'loading'),
  api_saveAnomaly: change<Decision<{ status: 100 | 10 }>>('/api/project_attend/anomaly_save', 'loading'),
  api_getRepairInfo: get<Id, WorkerRequest>('/api/project_attend/repair', 'loading'),
  api_saveRepair: change<Decision<{ status: 100 | 10 }>>('/api/project_attend/repair_save', 'loading'),
  api_getLaborUserInfo: get<WorkerQuery, WorkerTeam[]>('/api/labor_user/user', 'loading'),
  api_getLaborUser: get('/api/labor_user/user', 'loading'),
  api_getLaborUserData: get<Id, WorkerRegistration>('/api/labor_user/user_info', 'loading'),
  api_saveLaborUserData: change<Decision<{ work_status: 2 | 0 }>>('/api/labor_user/user_audit', 'loading'),
  api_saveLaborUser: write<WorkerForm>('/api/labor_user/store', 'loading'),
  api_delLaborUser: change<Id & Project>('/api/labor_user/del', 'loading'),
  api_getAllLaborUsers: ask('/api/systemBack/back', 'loading'),
}

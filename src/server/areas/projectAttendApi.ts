import { ask, get, shown, write } from '../bindings'
import type { LabourDay, LabourDayChart, LabourMonthRow, LabourRegistration, LabourRequest, LabourTeam, LabourTotals } from '../types'
import type { LabourUserForm, LabourUserQuery, SiteAttendance, SiteAttendanceForm } from '../types'

type Project = { project_sn: string }
type Id = { id: string }
type Decision<Verdict> = Id & Verdict & { reason?: string }

/** Attendance of a project's labourers. */
export const projectAttendApi = {
  api_getConfig: get<Project, SiteAttendance>('/api/project_attend/index', 'loading'),
  api_saveConfig: write<SiteAttendanceForm, { wx_code: string }>('/api/project_attend/save', 'loading'),
  api_getTotals: shown(get<Project, LabourTotals>('/api/attend_total/index', 'loading')),
  api_getTotalsOfDay: shown(get<Project & { clock_time: string }, LabourDayChart>('/api/attend_total/day', 'loading')),
  api_getTotalsOfMonth: shown(get<Project & { month: string; keyword: '' }, LabourMonthRow[]>('/api/attend_total/month', 'loading')),
  api_getLaborUserDay: shown(get<Project & { day: string; worker_no: string }, LabourDay>('/api/attend_total/user_clock', 'loading')),
  api_getAnomaly: get<Id, LabourRequest>('/api/project_attend/anomaly', 'loading'),
  api_saveAnomaly: write<Decision<{ status: 100 | 10 }>>('/api/project_attend/anomaly_save', 'loading'),
  api_getRepairInfo: get<Id, LabourRequest>('/api/project_attend/repair', 'loading'),
  api_saveRepair: write<Decision<{ status: 100 | 10 }>>('/api/project_attend/repair_save', 'loading'),
  api_getLaborUserInfo: get<LabourUserQuery, LabourTeam[]>('/api/labor_user/user', 'loading'),
  api_getLaborUser: get('/api/labor_user/user', 'loading'),
  api_getLaborUserData: get<Id, LabourRegistration>('/api/labor_user/user_info', 'loading'),
  api_saveLaborUserData: write<Decision<{ work_status: 2 | 0 }>>('/api/labor_user/user_audit', 'loading'),
  api_saveLaborUser: write<LabourUserForm>('/api/labor_user/store', 'loading'),
  api_delLaborUser: write<Id & Project>('/api/labor_user/del', 'loading'),
  api_getAllLaborUsers: ask('/api/systemBack/back', 'loading'),
}

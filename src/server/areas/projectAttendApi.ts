import { ask, get, write } from '../bindings'

/** Attendance of a project's labourers. */
export const projectAttendApi = {
  api_getConfig: get('/api/project_attend/index', 'loading'),
  api_saveConfig: write('/api/project_attend/save', 'loading'),
  api_getTotals: get('/api/attend_total/index', 'loading'),
  api_getTotalsOfDay: get('/api/attend_total/day', 'loading'),
  api_getTotalsOfMonth: get('/api/attend_total/month', 'loading'),
  api_getLaborUserDay: get('/api/attend_total/user_clock', 'loading'),
  api_getAnomaly: get('/api/project_attend/anomaly', 'loading'),
  api_saveAnomaly: write('/api/project_attend/anomaly_save', 'loading'),
  api_getRepairInfo: get('/api/project_attend/repair', 'loading'),
  api_saveRepair: write('/api/project_attend/repair_save', 'loading'),
  api_getLaborUserInfo: get('/api/labor_user/user', 'loading'),
  api_getLaborUser: get('/api/labor_user/user', 'loading'),
  api_getLaborUserData: get('/api/labor_user/user_info', 'loading'),
  api_saveLaborUserData: write('/api/labor_user/user_audit', 'loading'),
  api_saveLaborUser: write('/api/labor_user/store', 'loading'),
  api_delLaborUser: write('/api/labor_user/del', 'loading'),
  api_getAllLaborUsers: ask('/api/systemBack/back', 'loading'),
}

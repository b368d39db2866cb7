import { callbackRequest, callbackWrite, shown } from '../bindings'
import type { AttendToday, AttendTotals, ClockRecord, MonthAttendance, PeriodQuery, TeamDay } from '../types'

export const attendRequests = {
  fetchToday: callbackRequest<undefined, AttendToday>('get', '/application/attend/index'),
  clockIn: callbackWrite<ClockRecord>('/application/attend/clock', 'showLoading', 'successTip'),
  fetchMonth: shown(callbackRequest<{ month: string }, MonthAttendance>('get', '/application/attend/total', 'showLoading')),
  fetchTotals: callbackRequest<PeriodQuery, AttendTotals>('get', '/application/attend/total_detail', 'showLoading'),
  fetchTeamDay: shown(callbackRequest<{ day: string }, TeamDay>('get', '/application/attend/team_day', 'showLoading')),
  fetchTeamTotals: callbackRequest<PeriodQuery, AttendTotals>('get', '/application/attend/team_total', 'showLoading'),
}

import { callback } from '../bindings'
import type { AttendToday, AttendTotals, ClockRecord, MonthAttendance, PeriodQuery, TeamDay } from '../types'

export const attendRequests = {
  fetchToday: callback<undefined, AttendToday>('get', '/application/attend/index'),
  clockIn: callback<ClockRecord>('write', '/application/attend/clock', 'showLoading', 'successTip'),
  fetchMonth: callback<{ month: string }, MonthAttendance>('get', '/application/attend/total', 'showLoading'),
  fetchTotals: callback<PeriodQuery, AttendTotals>('get', '/application/attend/total_detail', 'showLoading'),
  fetchTeamDay: callback<{ day: string }, TeamDay>('get', '/application/attend/team_day', 'showLoading'),
  fetchTeamTotals: callback<PeriodQuery, AttendTotals>('get', '/application/attend/team_total', 'showLoading'),
}

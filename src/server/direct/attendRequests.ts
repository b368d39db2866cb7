import { direct, directWrite, shown } from '../bindings'
import type { AttendToday, AttendTotals, ClockRecord, MonthAttendance, PeriodQuery, TeamDay } from '../types'

/** What the attendance pages ask through the callback layer. */
export const attendRequests = {
  fetchToday: direct<undefined, AttendToday>('get', '/application/attend/index'),
  clockIn: directWrite<ClockRecord>('/application/attend/clock', 'showLoading', 'successTip'),
  fetchMonth: shown(direct<{ month: string }, MonthAttendance>('get', '/application/attend/total', 'showLoading')),
  fetchTotals: direct<PeriodQuery, AttendTotals>('get', '/application/attend/total_detail', 'showLoading'),
  fetchTeamDay: shown(direct<{ day: string }, TeamDay>('get', '/application/attend/team_day', 'showLoading')),
  fetchTeamTotals: direct<PeriodQuery, AttendTotals>('get', '/application/attend/team_total', 'showLoading'),
}

import { callback } from '../bindings'
import type { Caller, MonitoredFigures, MonitoredProject } from '../types'

interface MonitoringQuery extends Caller {
  page: number
  search?: string
}

/** Budget monitoring. */
export const monitoringRequests = {
  fetchProjects: callback<MonitoringQuery, { list: MonitoredProject[]; last_page: number }>(
    'ask',
    '/application/budget/list',
    'typeRequest',
    'showLoading',
  ),
  fetchFigures: callback<{ project_sn: string; company_id: string }, MonitoredFigures>(
    'ask',
    '/application/budget/info',
    'typeRequest',
    'showLoading',
  ),
}

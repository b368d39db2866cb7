import { ask, get } from '../bindings'

/** Activities and coupons. */
export const activityApi = {
  api_getActiveConfig: ask('/api/activity/config', 'otherBase', 'loading'),
  api_getActiveList: get('/api/activity/list', 'otherBase', 'loading'),
  api_getTickets: get('/api/mem_ticket/ticket', 'otherBase', 'loading'),
}

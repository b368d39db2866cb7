import { get, post } from '../bindings'

/** Activities and coupons. */
export const activityApi = {
  api_getActiveConfig: post('/api/activity/config', 'otherBase', 'loading'),
  api_getActiveList: get('/api/activity/list', 'otherBase', 'loading'),
  api_getTickets: get('/api/mem_ticket/ticket', 'otherBase', 'loading'),
}

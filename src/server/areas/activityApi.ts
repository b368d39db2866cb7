import { get, ask } from '../bindings'
import type { ActivityRecord, CouponConfig, CouponPage, CouponQuery, ListPage, PageQuery } from '../types'

/** Activities and coupons. */
export const activityApi = {
  api_getActiveConfig: ask<undefined, CouponConfig>('/api/activity/config', 'otherBase', 'loading'),
  api_getActiveList: get<PageQuery, ListPage<ActivityRecord>>('/api/activity/list', 'otherBase', 'loading'),
  api_getTickets: get<CouponQuery, CouponPage>('/api/mem_ticket/ticket', 'otherBase', 'loading'),
}

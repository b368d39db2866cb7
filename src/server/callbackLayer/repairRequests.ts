import { callback, callbackWrite } from '../bindings'
import type { ListPage, RepairApplication, RepairDay, RepairListQuery, RepairRow } from '../types'

/** Cards that replace a missing or wrong punch. */
export const repairRequests = {
  fetchDay: callback<{ day: string }, RepairDay>('get', '/application/repair/index', 'showLoading'),
  apply: callbackWrite<RepairApplication>('/application/repair/apply', 'showLoading', 'successTip'),
  /** A second arrival only starts the flow anew. */
  change: callback<RepairApplication>('blindWrite', '/application/repair/apply', 'showLoading', 'successTip'),
  fetchList: callback<RepairListQuery, ListPage<RepairRow>>('get', '/application/repair/lists'),
  remove: callbackWrite<{ id: string }>('/application/repair/delete', 'showLoading', 'successTip'),
}

import { callback } from '../bindings'
import type { ListPage, RepairApplication, RepairDay, RepairListQuery, RepairRow } from '../types'

/** Cards that replace a missing or wrong punch. */
export const repairRequests = {
  fetchDay: callback<{ day: string }, RepairDay>('get', '/application/repair/index', 'showLoading'),
  apply: callback<RepairApplication>('write', '/application/repair/apply', 'showLoading', 'successTip'),
  fetchList: callback<RepairListQuery, ListPage<RepairRow>>('get', '/application/repair/lists'),
  remove: callback<{ id: string }>('change', '/application/repair/delete', 'showLoading', 'successTip'),
}

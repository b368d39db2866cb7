import { direct, directWrite, shown } from '../bindings'
import type { ListPage, RepairApplication, RepairDay, RepairListQuery, RepairRow } from '../types'

/** What the page of the cards that replace punches asks through the callback layer. */
export const repairRequests = {
  fetchDay: direct<{ day: string }, RepairDay>('get', '/application/repair/index', 'showLoading'),
  apply: directWrite<RepairApplication>('/application/repair/apply', 'showLoading', 'successTip'),
  fetchList: shown(direct<RepairListQuery, ListPage<RepairRow>>('get', '/application/repair/lists')),
  remove: directWrite<{ id: string }>('/application/repair/delete', 'showLoading', 'successTip'),
}

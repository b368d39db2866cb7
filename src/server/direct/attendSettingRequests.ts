import { direct, directWrite } from '../bindings'
import type { AttendSettings, GroupForm, GroupInfo, GroupRow, ListPage, PageQuery, RuleForm, RuleInfo, ShiftForm, ShiftRow } from '../types'
import type { AttendShift } from '../types'

type Id = { id: string }

/** What managers ask and settle through the callback layer. */
export const attendSettingRequests = {
  fetchAll: direct<undefined, AttendSettings>('get', '/application/attend/setting'),
  fetchShifts: direct<PageQuery | undefined, ListPage<ShiftRow> | ShiftRow[]>('get', '/application/attend/shift_list'),
  fetchGroups: direct<PageQuery | undefined, ListPage<GroupRow> | GroupRow[]>('get', '/application/attend/group_list'),

  fetchGroup: direct<Id, GroupInfo>('get', '/application/attend/group_info'),
  storeGroup: directWrite<GroupForm>('/application/attend/store_group', 'showLoading'),
  removeGroup: directWrite<Id>('/application/attend/del_group', 'showLoading'),

  fetchShift: direct<Id, AttendShift>('get', '/application/attend/shift_info'),
  storeShift: directWrite<ShiftForm>('/application/attend/store_shift', 'showLoading'),
  removeShift: directWrite<Id>('/application/attend/del_shift', 'showLoading'),

  fetchRule: direct<Id, RuleInfo>('get', '/application/attend/repair_info'),
  storeRule: directWrite<RuleForm>('/application/attend/store_repair', 'showLoading'),
  removeRule: directWrite<Id>('/application/attend/del_repair', 'showLoading'),
}

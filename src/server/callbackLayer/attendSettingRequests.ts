import { callback } from '../bindings'
import type {
  AttendSettings,
  AttendShift,
  GroupForm,
  GroupInfo,
  GroupRow,
  ListPage,
  PageQuery,
  RuleForm,
  RuleInfo,
  ShiftForm,
  ShiftRow,
} from '../types'

type Id = { id: string }

export const attendSettingRequests = {
  fetchAll: callback<undefined, AttendSettings>('get', '/application/attend/setting'),
  fetchShifts: callback<PageQuery | undefined, ListPage<ShiftRow> | ShiftRow[]>('get', '/application/attend/shift_list'),
  fetchGroups: callback<PageQuery | undefined, ListPage<GroupRow> | GroupRow[]>('get', '/application/attend/group_list'),

  fetchGroup: callback<Id, GroupInfo>('get', '/application/attend/group_info'),
  storeGroup: callback<GroupForm>('write', '/application/attend/store_group', 'showLoading'),
  removeGroup: callback<Id>('change', '/application/attend/del_group', 'showLoading'),

  fetchShift: callback<Id, AttendShift>('get', '/application/attend/shift_info'),
  storeShift: callback<ShiftForm>('write', '/application/attend/store_shift', 'showLoading'),
  removeShift: callback<Id>('change', '/application/attend/del_shift', 'showLoading'),

  fetchRule: callback<Id, RuleInfo>('get', '/application/attend/repair_info'),
  storeRule: callback<RuleForm>('write', '/application/attend/store_repair', 'showLoading'),
  removeRule: callback<Id>('change', '/application/attend/del_repair', 'showLoading'),
}

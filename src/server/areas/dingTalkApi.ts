import { ask, get } from '../bindings'
import type { DingTalkLogin, FlowCounts, SignInRecord, SyncedDepartment } from '../types'

export const dingTalkApi = {
  api_get_userinfo: ask<DingTalkLogin, SignInRecord>('/api/auth/third_login', 'otherBase', 'noErrTip'),
  api_get_myFlow: get<undefined, FlowCounts>('/api/myFlow/lists'),
  dingTalkDeptAction: ask<{ action: 'pull'; company_id: string }, SyncedDepartment[]>('/api/depart/sync', 'otherBase'),
}

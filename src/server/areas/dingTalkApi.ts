import { get, post } from '../bindings'
import type { DingTalkLogin, SignInRecord } from '../records'

/** The DingTalk side. */
export const dingTalkApi = {
  api_get_userinfo: post<DingTalkLogin, SignInRecord>('/api/auth/third_login', 'otherBase', 'noErrTip'),
  api_get_myFlow: get('/api/myFlow/lists'),
  dingTalkDeptAction: post('/api/depart/sync', 'otherBase'),
}

import { get, post } from '../bindings'

/** The DingTalk side. */
export const dingTalkApi = {
  api_get_userinfo: post('/api/auth/third_login', 'otherBase', 'noErrTip'),
  api_get_myFlow: get('/api/myFlow/lists'),
  dingTalkDeptAction: post('/api/depart/sync', 'otherBase'),
}

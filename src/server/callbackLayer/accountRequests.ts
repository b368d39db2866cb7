import { callback, callbackWrite } from '../bindings'
import type { MembershipDecision, Profile, RightDecision } from '../types'
import type { Upload } from '../sendRequest'

/** What the stores ask through the callback layer. */
export const accountRequests = {
  registerPushClient: callback<{ client_id: string }>('repeatableWrite', '/api/user/client'),
  updateProfile: callbackWrite<Partial<Profile>>('/api/user/update', 'showLoading'),
  uploadFile: callback<Upload>('repeatableWrite', '/api/upload/file', 'showLoading', 'isFile'),
  decideMembership: callbackWrite<MembershipDecision>('/api/company/audit', 'showLoading'),
  decideReport: callbackWrite<RightDecision>('/api/subscribe/audit', 'showLoading', 'typeRequest'),
  decideApplication: callbackWrite<RightDecision>('/api/companyApplication/audit_app', 'showLoading', 'typeRequest'),
}

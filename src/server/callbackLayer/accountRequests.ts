import { callback } from '../bindings'
import type { MembershipDecision, Profile, RightDecision } from '../types'
import type { Upload } from '../sendRequest'

/** What the stores ask through the callback layer. */
export const accountRequests = {
  registerPushClient: callback<{ client_id: string }>('ask', '/api/user/client'),
  updateProfile: callback<Partial<Profile>>('change', '/api/user/update', 'showLoading'),
  uploadFile: callback<Upload>('ask', '/api/upload/file', 'showLoading', 'isFile'),
  decideMembership: callback<MembershipDecision>('change', '/api/company/audit', 'showLoading'),
  decideReport: callback<RightDecision>('change', '/api/subscribe/audit', 'showLoading', 'typeRequest'),
  decideApplication: callback<RightDecision>('change', '/api/companyApplication/audit_app', 'showLoading', 'typeRequest'),
}

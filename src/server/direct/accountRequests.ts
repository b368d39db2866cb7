import { direct } from '../bindings'
import type { MembershipDecision, Profile, RightDecision, TokenRecord } from '../types'
import type { Upload } from '../sendRequest'

/** What the stores ask through the callback layer. */
export const accountRequests = {
  updateToken: direct<{ token: string }, TokenRecord>('POST', '/api/token/update'),
  registerPushClient: direct<{ client_id: string }>('POST', '/api/user/client'),
  updateProfile: direct<Partial<Profile>>('POST', '/api/user/update', 'showLoading'),
  uploadFile: direct<Upload>('POST', '/api/upload/file', 'showLoading', 'isFile'),
  decideMembership: direct<MembershipDecision>('POST', '/api/company/audit', 'showLoading'),
  decideReport: direct<RightDecision>('POST', '/api/subscribe/audit', 'showLoading', 'typeRequest'),
  decideApplication: direct<RightDecision>('POST', '/api/companyApplication/audit_app', 'showLoading', 'typeRequest'),
}

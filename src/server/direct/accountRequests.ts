import { direct } from '../bindings'
import type { MembershipDecision, Profile, RightDecision } from '../types'
import type { Upload } from '../sendRequest'

/** What the stores ask through the callback layer. */
export const accountRequests = {
  registerPushClient: direct<{ client_id: string }>('mark', '/api/user/client'),
  updateProfile: direct<Partial<Profile>>('write', '/api/user/update', 'showLoading'),
  uploadFile: direct<Upload>('mark', '/api/upload/file', 'showLoading', 'isFile'),
  decideMembership: direct<MembershipDecision>('write', '/api/company/audit', 'showLoading'),
  decideReport: direct<RightDecision>('write', '/api/subscribe/audit', 'showLoading', 'typeRequest'),
  decideApplication: direct<RightDecision>('write', '/api/companyApplication/audit_app', 'showLoading', 'typeRequest'),
}

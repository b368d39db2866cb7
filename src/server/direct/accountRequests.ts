import { direct, directWrite } from '../bindings'
import type { MembershipDecision, Profile, RightDecision } from '../types'
import type { Upload } from '../sendRequest'

/** What the stores ask through the callback layer. */
export const accountRequests = {
  registerPushClient: direct<{ client_id: string }>('mark', '/api/user/client'),
  updateProfile: directWrite<Partial<Profile>>('/api/user/update', 'showLoading'),
  uploadFile: direct<Upload>('mark', '/api/upload/file', 'showLoading', 'isFile'),
  decideMembership: directWrite<MembershipDecision>('/api/company/audit', 'showLoading'),
  decideReport: directWrite<RightDecision>('/api/subscribe/audit', 'showLoading', 'typeRequest'),
  decideApplication: directWrite<RightDecision>('/api/companyApplication/audit_app', 'showLoading', 'typeRequest'),
}

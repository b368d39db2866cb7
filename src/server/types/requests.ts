// What people ask of a company's administrators.
import type { ListPage, PageQuery } from './common'

export interface AdminRequest {
  /** The to-do about the request has this id as its `skip_id`. */
  id: string
  status: number
}

/** `status`: 1 open, 2 agreed, 3 refused. */
export interface MemberJoinRequest extends AdminRequest {
  username?: string
  avatar?: string
  phone?: string
  company?: { name: string }
  apply_reason?: string
  inviter?: { username: string }
}

/** `status`: 0 open, 100 agreed, 200 refused. */
export interface AppPermissionRequest extends AdminRequest {
  user_name?: string
  avatar?: string
  phone?: string
  app_name?: string
  apply_reason?: string
}

/** `status`: 0 open, 100 agreed, 200 refused. */
export interface ReportSubscriptionRequest extends AdminRequest {
  user?: { username: string; avatar?: string; phone?: string }
  info?: { report_name: string; report_intro?: string }
}

export type RequestQuery = PageQuery | { type: 'edit' }

/** A page with the number of open requests. For the type "edit", an array of all open requests. */
export type RequestList<Request> = (ListPage<Request> & { audit_num: number }) | Request[]

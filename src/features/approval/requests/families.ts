// The three queues of a company's administrators work alike. This is all in which they differ.
import { mineApi } from '@/server'
import type {
  AdminRequest,
  AppPermissionRequest,
  MemberJoinRequest,
  ReportSubscriptionRequest,
  RequestList,
  RequestQuery,
} from '@/server'
import { useMineStore } from '@/store'

export type Decision = 'agreed' | 'refused'

/** A request of any family, as rows and cards show it. */
export interface RequestView {
  id: string
  /** "unknown" is a code that we do not know: its row still offers to agree, its card counts it as refused. */
  state: Decision | 'open' | 'unknown'
  name?: string
  avatar?: string
  phone?: string
  lines: { label: string; text?: string }[]
  inviter?: string
}

/** What a list hands to the pages that it opens. */
export interface RequestLink {
  request: RequestView
  /** Tells the list that these requests have been decided. */
  refresh(ids: string[], decision: Decision): void
}

export interface RequestFamily {
  /** The page of the list. The paths of its two other pages add "Batch" and "Detail". */
  path: `pages/mine/${'approval' | 'application' | 'report'}`
  title: string
  /** Asked when the user agrees to a request in the list, without opening it, if that has words of its own. */
  question?: string
  /** A page of requests with the number of open ones. For the type "edit", all open requests. */
  fetchList(query: RequestQuery): Promise<{ data: { list: RequestView[]; audit_num?: number } }>
  /** Does not show a failure: the caller has to. */
  fetchDetail(id: string): Promise<RequestView>
  decide(ids: string[], decision: Decision): Promise<unknown>
  /** The requests are for a right. The app marks their to-dos as handled, and the detail page closes after a decision. */
  isForRight: boolean
}

function fetchers<Request extends AdminRequest>(
  list: (query: RequestQuery) => Promise<{ data: RequestList<Request> }>,
  detail: (query: { id: string }, options: { noErrTip: true }) => Promise<{ data: Request }>,
  viewOf: (request: Request) => RequestView,
): Pick<RequestFamily, 'fetchList' | 'fetchDetail'> {
  return {
    async fetchList(query) {
      const { data } = await list(query)
      const { list: requests = [], ...page } = Array.isArray(data) ? { list: data } : data
      return { data: { ...page, list: requests.map(viewOf) } }
    },
    fetchDetail: async (id) => viewOf((await detail({ id }, { noErrTip: true })).data),
  }
}

const JOIN_STATES: Partial<Record<number, RequestView['state']>> = { 1: 'open', 2: 'agreed' }
const RIGHT_STATES: typeof JOIN_STATES = { 0: 'open', 100: 'agreed', 200: 'refused' }

const rightDecision = (ids: string[], decision: Decision) =>
  ({ ids, status: decision === 'agreed' ? 100 : 200 }) as const

export const joinRequests: RequestFamily = {
  path: 'pages/mine/approval',
  title: '新成员申请',
  isForRight: false,
  decide: (apply_id, decision) =>
    useMineStore().setAuditAjax({ apply_id, status: decision === 'agreed' ? 2 : 3 }),
  ...fetchers<MemberJoinRequest>(
    mineApi.api_company_new_user,
    mineApi.api_company_audit_detail,
    (request) => ({
      id: request.id,
      state: JOIN_STATES[request.status] ?? 'refused',
      name: request.username,
      avatar: request.avatar,
      phone: request.phone,
      inviter: request.inviter?.username,
      lines: [
        { label: '申请加入', text: request.company?.name },
        { label: '申请理由', text: request.apply_reason },
      ],
    }),
  ),
}

export const applicationRequests: RequestFamily = {
  path: 'pages/mine/application',
  title: '应用权限申请',
  question: '确定要【同意】吗？',
  isForRight: true,
  decide: (ids, decision) => useMineStore().setApplicationAjax(rightDecision(ids, decision)),
  ...fetchers<AppPermissionRequest>(
    mineApi.application_permission_request_list,
    mineApi.application_permission_request_detail,
    (request) => ({
      id: request.id,
      state: RIGHT_STATES[request.status] ?? 'unknown',
      name: request.user_name,
      avatar: request.avatar,
      phone: request.phone,
      lines: [
        { label: '申请权限', text: `${request.app_name ?? ''}应用权限` },
        { label: '申请理由', text: request.apply_reason },
      ],
    }),
  ),
}

export const subscriptionRequests: RequestFamily = {
  path: 'pages/mine/report',
  title: '报表订阅申请',
  question: '确定要【同意】吗？',
  isForRight: true,
  decide: (ids, decision) => useMineStore().setReportAjax(rightDecision(ids, decision)),
  ...fetchers<ReportSubscriptionRequest>(
    mineApi.api_subscribe_audit_list,
    mineApi.api_subscribe_audit_detail,
    ({ id, status, user, info }) => ({
      id,
      state: RIGHT_STATES[status] ?? 'unknown',
      name: user?.username,
      avatar: user?.avatar,
      phone: user?.phone,
      lines: [
        { label: '申请订阅', text: info?.report_name },
        { label: '报表简介', text: info?.report_intro },
      ],
    }),
  ),
}

import { ask, change, get, write } from '../bindings'
import type {
  Approval,
  ApprovalView,
  CompanyAppealForm,
  CompanyAppealRecord,
  CompanyForm,
  CompanyInfo,
  CompanyRecord,
  FlowStep,
  JoinApplication,
  ListPage,
  MessageListForm,
  MsgMethod,
  MsgOwner,
  MsgPageQuery,
  MsgRecord,
  PageQuery,
  ReportCatalog,
  StepAction,
  SysMsgRecord,
} from '../types'

/** Companies, message lists, approvals and report subscriptions. */
export const companyApi = {
  // Companies
  api_user_company: get<undefined, CompanyRecord[]>('/api/user/company', 'otherBase', 'loading'),
  api_company_switch: ask<{ cid: string }>('/api/company/switch', 'otherBase', 'loading'),
  api_company_quit: change<{ cid: string }>('/api/company/quit', 'otherBase', 'loading', 'restoast'),
  api_company_lists: get<PageQuery & { keyword: string }, ListPage<CompanyRecord>>('/api/company/lists', 'otherBase'),
  api_company_apply: write<JoinApplication>('/api/company/apply', 'otherBase', 'restoast'),
  api_company_info: get<{ cid: string }, CompanyInfo>('/api/company/info', 'otherBase', 'loading'),
  api_company_update: change<CompanyForm>('/api/company/update', 'otherBase', 'loading', 'restoast'),
  /** Nobody can look up whether an appeal has arrived. A second one gets the same answer. */
  api_company_appeal: change<CompanyAppealForm>('/api/company/appeal', 'otherBase', 'loading', 'restoast'),
  api_company_getAppealInfo: get<{ id: string }, CompanyAppealRecord>('/api/company/getAppealInfo', 'otherBase', 'loading'),

  // Home list settings and message-server lists
  api_app_setting: ask<{ id: string; is_rotation: 0 | 1; is_show: 0 | 1 }>('/api/app/setting', 'otherBase'),
  api_app_sort: ask<{ param: { id: string; sort: number }[] }>('/api/app/sort', 'otherBase'),
  api_form_index: get<{ type: MsgMethod }, MessageListForm | null>('/ms/form/index', 'loading'),
  api_msg_index: get<MsgPageQuery, MsgRecord[]>('/ms/msg/index', 'loading'),
  api_msg_report: get<MsgOwner & { param: string }, MsgRecord[]>('/ms/msg/report', 'loading'),
  api_msg_sys: get<{ uid: string; page_size: number; log_id: string }, SysMsgRecord[]>('/ms/msg/sys'),

  // Approvals and report subscriptions
  api_companyApplication_approve: ask<FlowStep & { uid: string }, ApprovalView>('/api/companyApplication/approve', 'loading'),
  api_companyApplication_doApprove: write<Approval>('/api/companyApplication/doApprove', 'loading', 'restoast'),
  api_runFlow_defer: write<StepAction>('/api/runFlow/defer', 'loading', 'restoast'),
  api_subscribe_lists: get<undefined, ReportCatalog>('/api/subscribe/lists', 'loading'),
  api_subscribe_scribe: change<{ type: 'y' | 'n'; report_id: string }, { status: number }>('/api/subscribe/scribe'),
}

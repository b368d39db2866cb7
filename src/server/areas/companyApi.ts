import { get, post, postWithOptions } from '../bindings'
import type { CompanyRecord, ListPage, PageQuery } from '../records'

/** Companies, message lists, approvals and report subscriptions. */
export const companyApi = {
  // Companies
  api_user_company: get('/api/user/company', 'otherBase', 'loading'),
  api_company_switch: postWithOptions<{ cid: string }>('/api/company/switch', 'otherBase', 'loading'),
  api_company_quit: post('/api/company/quit', 'otherBase', 'loading', 'restoast'),
  api_company_lists: get<PageQuery & { keyword: string }, ListPage<CompanyRecord>>('/api/company/lists', 'otherBase'),
  api_company_apply: post('/api/company/apply', 'otherBase', 'restoast'),
  api_company_info: get('/api/company/info', 'otherBase', 'loading'),
  api_company_update: post('/api/company/update', 'otherBase', 'loading', 'restoast'),
  api_company_appeal: post('/api/company/appeal', 'otherBase', 'loading', 'restoast'),
  api_company_getAppealInfo: get('/api/company/getAppealInfo', 'otherBase', 'loading'),

  // Home list settings and message-server lists
  api_app_setting: post('/api/app/setting', 'otherBase'),
  api_app_sort: post('/api/app/sort', 'otherBase'),
  api_form_index: get('/ms/form/index', 'loading'),
  api_msg_index: get('/ms/msg/index', 'loading'),
  api_msg_report: get('/ms/msg/report', 'loading'),
  api_msg_sys: get('/ms/msg/sys'),

  // Approvals and report subscriptions
  api_companyApplication_approve: postWithOptions('/api/companyApplication/approve', 'loading'),
  api_companyApplication_doApprove: post('/api/companyApplication/doApprove', 'loading', 'restoast'),
  api_runFlow_defer: post('/api/runFlow/defer', 'loading', 'restoast'),
  api_subscribe_lists: get('/api/subscribe/lists', 'loading'),
  api_subscribe_scribe: post('/api/subscribe/scribe'),
}

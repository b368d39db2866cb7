import { get, getWithOptions, getWithoutData, post } from '../bindings'
import type {
  BindingRow,
  ConsoleLogin,
  OauthLoginPayload,
  PhoneBindingAnswer,
  PhoneForm,
  SystemTexts,
  UnboundAccount,
  VersionRecord,
} from '../records'

/** The user's own pages. */
export const mineApi = {
  // Account, phone and outside accounts
  api_user_phone: post<PhoneForm>('/api/user/phone', 'otherBase', 'loading'),
  api_auth_check_bind: post<UnboundAccount & PhoneForm & { phone: string }, PhoneBindingAnswer>('/api/auth/check_bind', 'otherBase', 'loading'),
  api_user_account: get<undefined, BindingRow[]>('/api/user/account', 'otherBase'),
  api_user_binding: post<OauthLoginPayload>('/api/user/binding', 'otherBase', 'restoast'),
  api_user_unbind: post<{ id: string }>('/api/user/unbind', 'otherBase', 'restoast'),
  api_scan_verify: post<{ code: string }>('/api/scan/verify', 'otherBase', 'loading', 'restoast'),
  api_scan_login: post<ConsoleLogin>('/api/scan/login', 'otherBase', 'loading', 'restoast'),
  api_index_system: get<undefined, SystemTexts>('/api/index/system', 'otherBase'),
  api_get_version: getWithOptions<{ platform: 'ios' | 'android' }, VersionRecord[] | null>('/admin/edition_log/app_version'),

  // Company members, departments, roles and jobs
  api_company_new_user: get('/api/company/new_user', 'otherBase', 'loading'),
  api_company_audit_detail: get('/api/company/audit_detail', 'otherBase', 'loading'),
  api_company_del_new_user: post('/api/company/del_new_user', 'otherBase', 'loading'),
  api_company_del_user: post('/api/company/del_user', 'otherBase', 'loading', 'restoast'),
  api_depart_level: get('/api/depart/level', 'otherBase', 'loading'),
  api_depart_lists: get('/api/depart/lists', 'otherBase', 'loading'),
  api_depart_store: post('/api/depart/store', 'otherBase', 'loading'),
  api_depart_del: post('/api/depart/del', 'otherBase', 'loading'),
  api_depart_add_user: post('/api/depart/add_user', 'otherBase', 'loading'),
  api_remove_user: post('/custom/depart/remove_user', 'otherBase', 'loading'),
  api_edit_user: post('/custom/depart/edit_user', 'otherBase', 'loading'),
  api_get_roles: getWithoutData('/custom/role/list', 'otherBase', 'loading'),
  api_get_jobs: getWithoutData('/custom/job/lists', 'otherBase', 'loading'),
  api_depart_getAdminInfo: get('/api/depart/getAdminInfo', 'otherBase', 'loading'),
  api_job_add: post('/api/job/add', 'otherBase', 'loading'),
  api_job_del: post('/api/job/del', 'otherBase', 'loading'),
  api_job_user: get('/api/job/user', 'otherBase', 'loading'),
  api_job_add_user: post('/api/job/add_user', 'otherBase', 'loading'),
  api_job_remove_user: post('/api/job/remove_user', 'otherBase', 'loading'),

  // Feedback, help, invitations and the system message
  api_feed_index: get('/api/feed/index', 'otherBase', 'loading'),
  api_feed_detail: get('/api/feed/detail', 'otherBase', 'loading'),
  api_feed_add: post('/api/feed/add', 'otherBase', 'loading'),
  api_dict_problem: get('/api/dict/problem', 'otherBase', 'loading'),
  api_help_classify: get('/api/help/classify', 'otherBase', 'loading'),
  api_help_index: get('/api/help/index', 'otherBase', 'loading'),
  api_help_detail: get('/api/help/detail', 'otherBase', 'loading'),
  api_user_invite: get('/api/user/invite', 'otherBase', 'loading'),
  api_invite_info: get('/api/invite/info', 'otherBase', 'loading'),
  api_invite_register: post('/api/invite/register', 'otherBase', 'loading', 'restoast'),
  api_system_msg_info: get('/api/system_msg/info', 'loading'),

  // Service invoices and invoice titles
  api_invoice_index: get('/api/invoice/index', 'otherBase', 'loading'),
  api_invoice_detail: get('/api/invoice/detail', 'otherBase', 'loading'),
  api_invoice_save: post('/api/invoice/save', 'otherBase', 'loading'),
  api_invoice_del: post('/api/invoice/del', 'otherBase', 'loading'),
  api_ticket_lists: get('/api/ticket/lists', 'otherBase'),
  api_invoice_open: post('/api/invoice/open', 'otherBase', 'loading'),
  api_invoice_info: get('/api/invoice/info', 'otherBase', 'loading'),

  // Orders, payment and service packages
  api_renew_index: get('/api/renew/index', 'otherBase', 'loading'),
  api_renew_third_serve: get('/api/renew/third_serve', 'otherBase', 'loading'),
  api_order_create: post('/api/order/create', 'otherBase', 'loading'),
  api_order_record: get('/api/order/record', 'otherBase', 'loading'),
  api_order_detail: get('/api/order/detail', 'otherBase', 'loading'),
  api_order_non_pay_order: get('/api/order/non_pay_order', 'otherBase', 'loading'),
  api_order_cancelOrder: post('/api/order/cancelOrder', 'otherBase', 'loading', 'restoast'),
  api_order_validCoupon: post('/api/order/validCoupon', 'otherBase', 'loading'),
  api_pay_payment: post('/api/pay/payment', 'otherBase', 'loading'),
  api_pay_scan: post('/api/pay/scan', 'otherBase', 'loading'),
  api_order_iap_sku_url: post('/api/order/iap_sku_url', 'otherBase', 'loading'),

  // Flows, recycle bin and requests to administrators
  api_myFlow_tab: get('/api/myFlow/tab', 'loading'),
  api_myFlow_flow: get('/api/myFlow/flow', 'loading'),
  api_recycle_config: get('/api/recycle/config', 'loading'),
  api_recycle_list: get('/api/recycle/list', 'loading'),
  api_recycle_restore: post('/api/recycle/restore', 'loading', 'restoast'),
  api_subscribe_audit_list: get('/api/subscribe/audit_list', 'loading'),
  api_subscribe_audit_detail: getWithOptions('/api/subscribe/audit_detail', 'loading'),
  application_permission_request_list: get('/api/companyApplication/apply_list', 'loading'),
  application_permission_request_detail: getWithOptions('/api/companyApplication/apply_detail', 'loading'),
}

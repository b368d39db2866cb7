/**
 * By path, what this service sends beyond what the real servers are sure to tell. Dots lead through records and lists alike, and
 * "*" is each field of a record. "/socket" stands for what the socket sends.
 */
export const UNTOLD: Partial<Record<string, string>> = {
  '/api/activity/list': 'page',
  '/api/auth/bind_register': 'default_company user_info',
  '/api/auth/check_bind': 'default_company user_info',
  '/api/auth/login': 'default_company user_info',
  '/api/auth/register': 'default_company user_info',
  '/api/auth/third_login': 'default_company user_info',
  '/api/companyApplication/approve': 'data.main.id data.main.origin_dept',
  '/api/companyApplication/edit': 'data.main.id data.main.origin_dept',
  '/api/companyApplication/getApp': 'ca_id company_id uid',
  '/api/companyApplication/list': 'content.page',
  '/api/companyApplicationH5/edit':
    'config.app_type config.application config.code config.expedite_status data.main.ca_id data.main.origin_dept',
  '/api/form/link': 'content.list.ca_id content.list.create_time content.list.reply content.page',
  '/api/guide/getRecord': 'device guide_name guide_type',
  '/api/invoice/detail': 'companyId',
  '/api/invoice/index': 'companyId',
  '/api/labor_user/user_info': 'daily_wage',
  '/api/material/through': 'page',
  '/api/mem_ticket/ticket': 'page',
  '/api/myFlow/flow': 'list.app_id list.ca_id list.companyId list.flow_type list.time',
  '/api/order/create': 'items.scale.id items.scale.name',
  '/api/order/detail': 'items.scale.id items.scale.name',
  '/api/order/non_pay_order': 'items',
  '/api/order/record': 'list.items.scale.id list.items.scale.name',
  '/api/order/upgradePackage': 'items.scale.id items.scale.name',
  '/api/project_authority/index': 'content.companyId',
  '/api/project_user/index': 'birth idcard phone project_sn role_id sex staff_status staff_type user_id',
  '/api/recycle/list': 'list.companyId list.time',
  '/api/renew/lists': 'list.is_buy',
  '/api/study/list': 'page',
  '/api/ticket/lists': 'id',
  '/api/user/detail':
    'company.address company.id company.isIncomplete company.logo company.registration job.id role.id role.is_manager',
  '/api/user/info': 'company.address job.id',
  '/application/assure/item': 'data.detail data.main.ca_id data.main.company_id data.main.origin_dept',
  '/application/assure/list': 'content.page',
  '/application/attend/group_info':
    'id shift_list.absent_time shift_list.attend_days shift_list.is_rest_time shift_list.rest_time_end shift_list.rest_time_start shift_list.section.id shift_list.section_type shift_list.serious_late_time shift_list.work_time',
  '/application/attend/index': 'group.repair.group_ids group.repair.id group.repair.owner_id',
  '/application/attend/shift_info': 'section.id',
  '/application/attend/total':
    '*.section.end_time_after *.section.end_time_begin *.section.id *.section.section_type',
  '/application/budget/list': 'page',
  '/application/budget_change/edit':
    'data.main.ca_id data.main.faqirq data.main.fqr data.main.id data.main.origin_dept data.main.source_prj_name',
  '/application/budget_change/list': 'content.page',
  '/application/budget_change/select': 'main.faqirq main.fqr main.source_prj_name',
  '/application/guaranteeHandle/item': 'data.detail data.main.ca_id data.main.id data.main.origin_dept',
  '/application/guaranteeHandle/list': 'content.page reply_status',
  '/application/lk/detail':
    'data.ca_id data.company_id data.faqirq data.fqr data.id data.is_edit data.is_repeal data.origin_dept data.source_prj_name',
  '/application/lk/lists': 'page',
  '/application/notice/list':
    'list.dingshifasong list.fasongshijian list.fqrid list.gonggaofenlei list.jieshouren page',
  '/application/operate_plan/item':
    'data.main.ca_id data.main.faqirq data.main.fqr data.main.id data.main.origin_dept data.main.project_sn data.main.source_prj_name',
  '/application/operate_plan/lists': 'content.list.project_sn content.list.source_prj_name content.page',
  '/application/repair/detail':
    'data.company_id data.faqirq data.fqr data.origin_dept data.project_sn data.source_prj_name',
  '/application/repair/lists':
    'list.fqr list.from_type list.number list.project_sn list.repair_type list.section_time list.shenqingrenid list.shift list.source_prj_name list.tupian',
  '/application/supply/edit':
    'config.app_table config.app_type config.application config.code config.expedite_status config.table_js main.ca_id main.origin_dept',
  '/application/supply/list': 'page',
  '/application/ticket/ticket_list': 'page',
  '/custom/role/list': 'group_name',
  '/ms/msg/batch_status':
    'app_name company_id content genre icon is_read log_id send_time skip_id status title url',
}

import { get, getWithOptions, post, postWithOptions } from '../bindings'
import type { AddressEntry, ApplicationCatalog, ApplicationDefinition, AssociationList, AssociationQuery, AssociationRecord } from '../types'
import type { BringbackQuery, BringbackResult, Caller, DictItem, DictQuery, LinkedRowsQuery, RecordList, RecordListQuery } from '../types'
import type { CodeDict, Countersign, FlowNode, FlowQuery, Handover, RecordSave, RelationList, RelationQuery } from '../types'
import type { ListPage, ProjectCard, ReplySave, StepAction } from '../types'

/** Workbench applications, their records and their flows. */
export const companyApplicationApi = {
  // Applications, records and common applications
  api_companyApplication_companyApp: post<{ company_id: string; uid: string; common?: true }, ApplicationCatalog>(
    '/api/companyApplication/companyApp',
    'loading',
  ),
  api_companyApplication_addCommon: postWithOptions<Caller & { app_id: string }, string[]>('/api/companyApplication/addCommon'),
  api_companyApplication_delCommon: postWithOptions<{ common_id: string }>('/api/companyApplication/delCommon'),
  api_companyApplication_sortCommon: post<{ common_id: string[] }>('/api/companyApplication/sortCommon', 'loading', 'restoast'),
  application_permission_request: post<{ app_id: string; apply_reason: string }>('/api/companyApplication/apply_app'),
  api_companyApplication_getApp: post<Caller & { ca_id: string }, ApplicationDefinition>('/api/companyApplication/getApp', 'loading'),
  api_companyApplication_list: post<RecordListQuery, RecordList>('/api/companyApplication/list', 'loading'),
  api_companyApplication_save: post<RecordSave>('/api/companyApplication/save', 'loading', 'restoast'),
  api_companyApplication_repeal: post<{ uid: string; ca_id: string; id: string }>('/api/companyApplication/repeal', 'loading', 'restoast'),
  api_companyApplication_delete: post<{ uid: string; ca_id: string; id: string[] }>('/api/companyApplication/delete', 'loading', 'restoast'),
  api_recycle_restore: post<{ id: string[] }>('/api/recycle/restore', 'loading', 'restoast'),
  api_companyApplication_verify: postWithOptions<{ ca_id?: string; company_id: string; field_sign: string; field_value: string; id: '' }>(
    '/api/companyApplication/verify',
  ),
  api_project_info: postWithOptions<Caller & { project_name: string; page: number }, ListPage<ProjectCard>>('/api/project/list', 'loading'),
  api_user_detail: getWithOptions('/api/user/detail', 'otherBase', 'loading'),

  // Approval flow
  api_runFlow_flow: post<FlowQuery, FlowNode[] | null>('/api/runFlow/flow'),
  api_runFlow_back: post<StepAction & { run_flow_id: string; back_node_id: string }>('/api/runFlow/back', 'loading', 'restoast'),
  api_runFlow_read: post<Handover>('/api/runFlow/read', 'loading', 'restoast'),
  api_runFlow_turn: post<Handover & { node_id: string }>('/api/runFlow/turn', 'loading', 'restoast'),
  api_runFlow_before: post<Countersign>('/api/runFlow/before', 'loading', 'restoast'),
  api_runFlow_after: post<Countersign>('/api/runFlow/after', 'loading', 'restoast'),
  api_reply_save: post<ReplySave>('/application/reply/save', 'loading', 'restoast'),

  // Dictionaries, forms, relations and pickers
  api_code_dict: post<Caller & { code: string[]; ca_id?: string }, Partial<CodeDict> | null>('/api/code/dict'),
  api_dict_list: get<DictQuery, DictItem[]>('/api/dict/list', 'loading'),
  api_dict_h5_list: get<DictQuery & { company_id: string }, DictItem[]>('/api/dict_h5/list', 'loading'),
  api_dict_add: post<Required<DictQuery>>('/api/dict/add', 'loading', 'restoast'),
  api_form_link: post<AssociationQuery, AssociationList>('/api/form/link', 'loading'),
  api_form_detail: post<LinkedRowsQuery, AssociationRecord[]>('/api/form/detail', 'loading'),
  api_relation_common: post<RelationQuery, RelationList>('/api/relation/common', 'loading'),
  api_relation_save: post<Caller & Pick<RelationQuery, 'relation_id' | 'parameters'>>('/api/relation/save', 'loading', 'restoast'),
  api_memCompany_getMem: post<{ company_id: string }, AddressEntry[]>('/api/memCompany/getMem', 'loading'),
  api_systemBack_back: post<BringbackQuery, BringbackResult>('/api/systemBack/back', 'loading'),
  api_systemSource_source: post<Caller & { formId: string; project_sn?: string }, { source?: string | number } | null>('/api/systemSource/source'),

  // Details of built-in applications and notices
  api_deposit_detail: postWithOptions('/application/assure/item', 'loading'),
  api_repair_detail: getWithOptions('/application/repair/detail', 'loading'),
  api_notice_info: postWithOptions('/application/notice/info', 'loading'),
}

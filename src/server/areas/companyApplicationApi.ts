import { ask, change, get, write } from '../bindings'
import type {
  AddressEntry,
  ApplicationCatalog,
  ApplicationDefinition,
  AssociationList,
  AssociationQuery,
  AssociationRecord,
  BringbackQuery,
  BringbackResult,
  Caller,
  CodeDict,
  Countersign,
  DetailRecord,
  DictItem,
  DictQuery,
  FlowNode,
  FlowQuery,
  Handover,
  LinkedRowsQuery,
  ListPage,
  MemberDetail,
  NoticeRecord,
  ProjectCard,
  RecordList,
  RecordListQuery,
  RecordSave,
  RelationList,
  RelationQuery,
  RepairDetail,
  ReplySave,
  StepAction,
} from '../types'

/** Workbench applications, their records and their flows. */
export const companyApplicationApi = {
  // Applications, records and common applications
  api_companyApplication_companyApp: ask<{ company_id: string; uid: string; common?: true }, ApplicationCatalog>(
    '/api/companyApplication/companyApp',
    'loading',
  ),
  api_companyApplication_addCommon: change<Caller & { app_id: string }, string[]>('/api/companyApplication/addCommon'),
  api_companyApplication_delCommon: change<{ common_id: string }>('/api/companyApplication/delCommon'),
  api_companyApplication_sortCommon: change<{ common_id: string[] }>('/api/companyApplication/sortCommon', 'loading', 'restoast'),
  application_permission_request: change<{ app_id: string; apply_reason: string }>('/api/companyApplication/apply_app'),
  api_companyApplication_getApp: ask<Caller & { ca_id: string }, ApplicationDefinition>('/api/companyApplication/getApp', 'loading'),
  api_companyApplication_list: ask<RecordListQuery, RecordList>('/api/companyApplication/list', 'loading'),
  api_companyApplication_save: write<RecordSave>('/api/companyApplication/save', 'loading', 'restoast'),
  api_companyApplication_repeal: change<{ uid: string; ca_id: string; id: string }>('/api/companyApplication/repeal', 'loading', 'restoast'),
  api_companyApplication_delete: change<{ uid: string; ca_id: string; id: string[] }>('/api/companyApplication/delete', 'loading', 'restoast'),
  api_recycle_restore: change<{ id: string[] }>('/api/recycle/restore', 'loading', 'restoast'),
  api_companyApplication_verify: ask<{ ca_id?: string; company_id: string; field_sign: string; field_value: string; id: '' }>(
    '/api/companyApplication/verify',
  ),
  api_project_info: ask<Caller & { project_name: string; page: number }, ListPage<ProjectCard>>('/api/project/list', 'loading'),
  api_user_detail: get<{ user_id: string }, MemberDetail>('/api/user/detail', 'otherBase', 'loading'),

  // Approval flow
  api_runFlow_flow: ask<FlowQuery, FlowNode[]>('/api/runFlow/flow'),
  api_runFlow_back: write<StepAction & { run_flow_id: string; back_node_id: string }>('/api/runFlow/back', 'loading', 'restoast'),
  api_runFlow_read: write<Handover>('/api/runFlow/read', 'loading', 'restoast'),
  api_runFlow_turn: write<Handover & { node_id: string }>('/api/runFlow/turn', 'loading', 'restoast'),
  api_runFlow_before: write<Countersign>('/api/runFlow/before', 'loading', 'restoast'),
  api_runFlow_after: write<Countersign>('/api/runFlow/after', 'loading', 'restoast'),
  api_reply_save: change<ReplySave>('/application/reply/save', 'loading', 'restoast'),

  // Dictionaries, forms, relations and pickers
  api_code_dict: ask<Caller & { code: string[]; ca_id?: string }, Partial<CodeDict> | null>('/api/code/dict'),
  api_dict_list: get<DictQuery, DictItem[]>('/api/dict/list', 'loading'),
  api_dict_add: write<Required<DictQuery>>('/api/dict/add', 'loading', 'restoast'),
  api_form_link: ask<AssociationQuery, AssociationList>('/api/form/link', 'loading'),
  api_form_detail: ask<LinkedRowsQuery, AssociationRecord[]>('/api/form/detail', 'loading'),
  api_relation_common: ask<RelationQuery, RelationList>('/api/relation/common', 'loading'),
  api_relation_save: write<Caller & Pick<RelationQuery, 'relation_id' | 'parameters'>>('/api/relation/save', 'loading', 'restoast'),
  api_memCompany_getMem: ask<{ company_id: string }, AddressEntry[]>('/api/memCompany/getMem', 'loading'),
  api_systemBack_back: ask<BringbackQuery, BringbackResult>('/api/systemBack/back', 'loading'),
  api_systemSource_source: ask<Caller & { formId: string; project_sn?: string }, { source?: string | number } | null>('/api/systemSource/source'),

  // Details of built-in applications and notices
  api_deposit_detail: ask<{ id?: string; run_flow_step_id?: string }, DetailRecord>('/application/assure/item', 'loading'),
  api_repair_detail: get<{ id: string; run_flow_step_id?: string }, RepairDetail>('/application/repair/detail', 'loading'),
  api_notice_info: ask<{ id: string; read?: 1 }, NoticeRecord>('/application/notice/info', 'loading'),
}

import { get, ask, write } from '../bindings'
import type { ApplicationSubmitBody, ProjectBudget, RecordList, RecordListQuery } from '../types'

export const budgetBondApi = {
  api_get_flow: ask('/api/runFlow/flow'),
  api_code_dict: ask('/api/code/dict', 'loading'),
  api_budget_select: get<{ project_sn: string }, ProjectBudget | null>('/application/budget_change/select', 'loading'),
  api_get_list: ask<RecordListQuery, RecordList>('/application/budget_change/list', 'loading'),
  api_save: write<ApplicationSubmitBody>('/application/budget_change/save', 'loading', 'restoast'),
  api_getbondlist: ask<RecordListQuery, RecordList>('/application/assure/list', 'loading'),
  api_bond_save: write<ApplicationSubmitBody>('/application/assure/apply', 'loading', 'restoast'),
}

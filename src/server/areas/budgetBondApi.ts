import { get, post, postWithOptions } from '../bindings'

/** Budget changes and bonds. */
export const budgetBondApi = {
  api_get_flow: post('/api/runFlow/flow'),
  api_code_dict: postWithOptions('/api/code/dict', 'loading'),
  api_budget_select: get('/application/budget_change/select', 'loading'),
  api_get_list: post('/application/budget_change/list', 'loading'),
  api_save: post('/application/budget_change/save', 'loading', 'restoast'),
  api_getbondlist: post('/application/assure/list', 'loading'),
  api_bond_save: post('/application/assure/apply', 'loading', 'restoast'),
}

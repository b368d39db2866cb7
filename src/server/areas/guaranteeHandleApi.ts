import { ask, get, write } from '../bindings'

/** Guarantee handling. */
export const guaranteeHandleApi = {
  api_get_list: ask('/application/guaranteeHandle/list', 'loading'),
  api_submit_form: write('/application/guaranteeHandle/apply'),
  api_get_detail: get('/application/guaranteeHandle/item'),
  api_del_apply: write('/application/guaranteeHandle/delete'),
}

import { get, post } from '../bindings'

/** Guarantee handling. */
export const guaranteeHandleApi = {
  api_get_list: post('/application/guaranteeHandle/list', 'loading'),
  api_submit_form: post('/application/guaranteeHandle/apply'),
  api_get_detail: get('/application/guaranteeHandle/item'),
  api_del_apply: post('/application/guaranteeHandle/delete'),
}

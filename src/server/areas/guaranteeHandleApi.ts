import { get, ask, shown, write } from '../bindings'
import type { ApplicationSubmitBody, RecordList, RecordListQuery } from '../types'

/** Guarantee handling. */
export const guaranteeHandleApi = {
  api_get_list: shown(ask<RecordListQuery & { page_size: number }, RecordList>('/application/guaranteeHandle/list', 'loading')),
  // Without a mask, what is typed while it is saved would go with the page.
  api_submit_form: write<ApplicationSubmitBody>('/application/guaranteeHandle/apply', 'loading'),
  api_get_detail: get('/application/guaranteeHandle/item'),
  api_del_apply: write('/application/guaranteeHandle/delete'),
}

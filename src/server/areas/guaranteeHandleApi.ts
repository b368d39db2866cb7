import { ask, change, get, write } from '../bindings'
import type { ApplicationSubmitBody, RecordList, RecordListQuery } from '../types'

export const guaranteeHandleApi = {
  api_get_list: ask<RecordListQuery & { page_size: number }, RecordList>('/application/guaranteeHandle/list', 'loading'),
  // The mask keeps the user from typing during the save. The page then closes, and later input would be lost.
  api_submit_form: write<ApplicationSubmitBody>('/application/guaranteeHandle/apply', 'loading'),
  api_get_detail: get('/application/guaranteeHandle/item'),
  api_del_apply: change('/application/guaranteeHandle/delete'),
}

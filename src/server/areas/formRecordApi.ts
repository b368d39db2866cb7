import { ask, change, get } from '../bindings'
import type { BringbackQuery, BringbackRecord, EditLogOwner, FieldChange, FormEditLog, PageQuery } from '../types'

/** Edit logs and bring-back data of forms. */
export const formRecordApi = {
  api_getFormEditLogs: get<EditLogOwner, FormEditLog[]>('/api/form_record/get_record'),
  /** An entry that arrives twice says the same twice. One that is missing would hide a change. */
  api_saveFormEditLogs: change<EditLogOwner & { content: FieldChange[] }>('/api/form_record/set_record'),
  api_systemBack_back: ask<Omit<BringbackQuery, keyof PageQuery | 'keyword'>, { content: BringbackRecord[] }>('/api/systemBack/back', 'loading'),
  api_condition_field: get('/api/companyApplication/flow_field', 'loading'),
}

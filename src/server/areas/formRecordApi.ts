import { get, post } from '../bindings'

/** Edit logs and bring-back data of forms. */
export const formRecordApi = {
  api_getFormEditLogs: get('/api/form_record/get_record'),
  api_saveFormEditLogs: post('/api/form_record/set_record'),
  api_systemBack_back: post('/api/systemBack/back', 'loading'),
  api_condition_field: get('/api/companyApplication/flow_field', 'loading'),
}

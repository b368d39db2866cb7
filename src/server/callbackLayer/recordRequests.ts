import { callback, callbackWrite } from '../bindings'
import type { DetailRecord, FlowStep, RecordKey, RecordView } from '../types'

/** Within an approval, the step of the flow stands for the record. */
type EitherKey = RecordKey | Pick<FlowStep, 'run_flow_step_id'>

export const recordRequests = {
  fetchRecord: callback<RecordKey, RecordView>('ask', '/api/companyApplication/edit', 'showLoading', 'typeRequest'),
  fetchBudgetChange: callback<EitherKey, DetailRecord>('get', '/application/budget_change/edit', 'showLoading'),
  fetchGuarantee: callback<EitherKey, DetailRecord>('get', '/application/guaranteeHandle/item', 'showLoading'),
  removeBonds: callbackWrite<{ ids: string }>('/application/assure/delete', 'showLoading', 'successTip'),
  removeGuarantees: callbackWrite<Omit<RecordKey, 'id'> & { ids: string }>('/application/guaranteeHandle/delete', 'showLoading', 'successTip'),
  removeBudgetChanges: callbackWrite<RecordKey>('/application/budget_change/del', 'showLoading', 'successTip'),
}

import { callback } from '../bindings'
import type { DetailRecord, EitherKey, RecordKey, RecordView } from '../types'

export const recordRequests = {
  fetchRecord: callback<RecordKey, RecordView>('ask', '/api/companyApplication/edit', 'showLoading', 'typeRequest'),
  fetchBudgetChange: callback<EitherKey, DetailRecord>('get', '/application/budget_change/edit', 'showLoading'),
  fetchGuarantee: callback<EitherKey, DetailRecord>('get', '/application/guaranteeHandle/item', 'showLoading'),
  removeBonds: callback<{ ids: string }>('change', '/application/assure/delete', 'showLoading', 'successTip'),
  removeGuarantees: callback<Omit<RecordKey, 'id'> & { ids: string }>('change', '/application/guaranteeHandle/delete', 'showLoading', 'successTip'),
  removeBudgetChanges: callback<RecordKey>('change', '/application/budget_change/del', 'showLoading', 'successTip'),
}

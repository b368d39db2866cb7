import { callbackRequest, callbackWrite, shown } from '../bindings'
import type { AmountGroup, FlowStep, IncomeGroupsQuery, IncomeSave, IncomesQuery, IncomeView, InvoiceValues, ListedIncome } from '../types'

/** Payments that a company has received. */
export const incomeRequests = {
  fetchGroups: shown(callbackRequest<IncomeGroupsQuery, AmountGroup[]>('get', '/application/lk/group_list', 'showLoading')),
  fetchIncomes: shown(callbackRequest<IncomesQuery, { list: ListedIncome[]; last_page: number }>('get', '/application/lk/lists', 'showLoading')),
  fetchIncome: callbackRequest<{ id: string } | Pick<FlowStep, 'run_flow_step_id'>, IncomeView>('get', '/application/lk/detail', 'showLoading'),
  recognise: callbackRequest<{ image_url: string }, InvoiceValues>('ask', '/application/lk/ocr'),
  save: callbackWrite<IncomeSave>('/application/lk/store', 'showLoading', 'successTip'),
  remove: callbackWrite<{ id: string }>('/application/lk/del', 'showLoading', 'successTip'),
}

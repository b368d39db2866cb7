import { callback } from '../bindings'
import type { AmountGroup, FlowStep, IncomeGroupsQuery, IncomeSave, IncomesQuery, IncomeView, InvoiceValues, ListedIncome } from '../types'

/** Payments that a company has received. */
export const incomeRequests = {
  fetchGroups: callback<IncomeGroupsQuery, AmountGroup[]>('get', '/application/lk/group_list', 'showLoading'),
  fetchIncomes: callback<IncomesQuery, { list: ListedIncome[]; last_page: number }>('get', '/application/lk/lists', 'showLoading'),
  fetchIncome: callback<{ id: string } | Pick<FlowStep, 'run_flow_step_id'>, IncomeView>('get', '/application/lk/detail', 'showLoading'),
  recognise: callback<{ image_url: string }, InvoiceValues>('ask', '/application/lk/ocr'),
  save: callback<IncomeSave>('write', '/application/lk/store', 'showLoading', 'successTip'),
  remove: callback<{ id: string }>('change', '/application/lk/del', 'showLoading', 'successTip'),
}

import { direct, directWrite, shown } from '../bindings'
import type { AmountGroup, FlowStep, IncomeGroupsQuery, IncomeSave, IncomesQuery, IncomeView, InvoiceValues, ListedIncome } from '../types'

/** What the pages of payments received ask through the callback layer. */
export const incomeRequests = {
  fetchGroups: shown(direct<IncomeGroupsQuery, AmountGroup[]>('get', '/application/lk/group_list', 'showLoading')),
  fetchIncomes: shown(direct<IncomesQuery, { list: ListedIncome[]; last_page: number }>('get', '/application/lk/lists', 'showLoading')),
  fetchIncome: direct<{ id: string } | Pick<FlowStep, 'run_flow_step_id'>, IncomeView>('get', '/application/lk/detail', 'showLoading'),
  recognise: direct<{ image_url: string }, InvoiceValues>('ask', '/application/lk/ocr'),
  save: directWrite<IncomeSave>('/application/lk/store', 'showLoading', 'successTip'),
  remove: directWrite<{ id: string }>('/application/lk/del', 'showLoading', 'successTip'),
}

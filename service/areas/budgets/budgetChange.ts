import { budgetChangeFields } from '../../../src/features/budgets/budgetChangeFields.ts'
import { approvers, lines, readers, type ServedForm } from '../applications/forms/fields.ts'

export const BUDGET_CHANGE = '预算变更'

/** What the phones know by themselves is told here, too, since flows, lists and the recycle bin go by it. */
export const budgetChange: ServedForm = {
  app_type: 2,
  condition_field: ['yusuanjine', 'origin_dept'],
  table_field: [...budgetChangeFields],
  head: {
    field_main_title: '#xiangmumingcheng#',
    ...lines({ yusuanjine: '预算金额', jishuifangshi: '计税方式' }),
  },
  wholeOf: 'project_sn',
  searchedBy: ['xiangmumingcheng', 'jishuifangshi', 'yusuanjine', 'dengjiriqi'],
  flow: [
    approvers('budget_check', '成本核对', { isChosen: true }),
    approvers('budget_head', '总经理审批', { jobs: ['总经理'], from: ['yusuanjine', 10_000_000] }),
    readers('budget_copy', ['财务经理']),
  ],
}

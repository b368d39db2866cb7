import { businessPlanFields, PLAN_LISTS } from '../../../src/features/budgets/businessPlanFields.ts'
import { isObject } from '../../../src/lib/checks.ts'
import { decimalMath } from '../../../src/lib/decimal.ts'
import { object, objects, Refusal, text, type Call, type Success } from '../../call.ts'
import { approvers, lines, type ServedForm } from '../applications/forms/fields.ts'
import { builtInRecords } from '../records/builtIn.ts'

export const BUSINESS_PLAN = '经营计划'

export const businessPlan: ServedForm = {
  app_type: 2,
  condition_field: ['origin_dept'],
  table_field: [...businessPlanFields],
  head: { field_main_title: '#plan_year#年度经营计划', ...lines({ dengjiriqi: '登记日期' }) },
  searchedBy: ['plan_year', 'dengjiren', 'dengjiriqi'],
  flow: [
    approvers('plan_check', '财务审核', { isChosen: true }),
    approvers('plan_head', '总经理审批', { jobs: ['总经理'] }),
  ],
}

export const plans = builtInRecords(PLAN_LISTS)

/** What the rows under `key` plan together. Each must have an amount. */
function totalOf(detail: Call, key: string): number {
  const amounts = objects(detail, key).map((row) => text(row, 'jihuajine'))
  if (amounts.includes('')) throw new Refusal('计划金额不能为空')
  return decimalMath.sum(amounts)
}

export function savePlan(call: Call): Success {
  const detail = object(call, 'detail')
  if (objects(detail, 'depart').length > 0 && totalOf(detail, 'month') !== totalOf(detail, 'depart'))
    throw new Refusal('计划金额与部门计划金额不一致')
  // A changed plan names its files by their records.
  const files = call.fields.fujian
  const fujian = Array.isArray(files)
    ? files.map((file: unknown) => (isObject(file) ? file.id : file))
    : files
  return plans.save({ ...call, fields: { ...call.fields, fujian } })
}

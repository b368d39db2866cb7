// The form of a business plan. The server keeps its values under these signs; the local service reads this list, too.
import type { FormField, ListKeys } from '@/server/types'
import { picked, required, typed } from '../../engines/forms/model/fieldParts.ts'

/** A month, a quarter or a department, with its amount as text, which is empty until there is one. */
export interface PlanRow {
  kemu: string
  jihuajine: string
  /** Only for a department: its id, and the id of the department above it. */
  kemuid?: string
  parent_id?: string
}

const planFor = (periods: readonly string[]): PlanRow[] => periods.map((kemu) => ({ kemu, jihuajine: '' }))

export const BLANK_PLANS = {
  月: planFor(Array.from({ length: 12 }, (_, index) => `${index + 1}月份`)),
  季: planFor(['一季度', '二季度', '三季度', '四季度']),
}
export const BLANK_DEPARTMENT: PlanRow = { kemu: '', jihuajine: '' }

const date = { ...picked, ...required, element: 'Data', dataType: 'date' } as const

// prettier-ignore
export const businessPlanFields: readonly FormField[] = [
  { ...date, id: 'zA9oT4vR8jI', field_sign: 'plan_year', title: '计划年度', dateFields: 'year' },
  { ...typed, element: 'Textbox', id: 'iY7kC3yE5rX', field_sign: 'dengjirenid', title: '登记人id', isHidden: true, fromId: 'source_user_id' },
  { ...typed, status: 0, element: 'Textbox', id: 'xW7uW0aP7dK', field_sign: 'dengjiren', title: '登记人', fromId: 'source_username' },
  { ...date, id: 'vG8bO2pT1xI', field_sign: 'dengjiriqi', title: '登记日期' },
  { element: 'Caption', id: 'aU9dM0iZ2iH', field_sign: 'shijianjihua', title: '月度计划' },
  { element: 'slot', id: 'dR1gO8gR4qC', field_sign: 'datePlan', title: '月/季度计划', status: '1', value: BLANK_PLANS.月 },
  { element: 'Caption', id: 'hZ0hW2kY9vR', field_sign: 'bumenjihua', title: '部门计划' },
  { element: 'slot', id: 'dX2oH5eJ9jK', field_sign: 'departmentPlan', title: '部门计划', status: '1', value: [BLANK_DEPARTMENT] },
  { element: 'Caption', id: 'bP6mD2aD4kW', field_sign: 'buchongxinxi', title: '补充信息' },
  { ...typed, element: 'Describe', id: 'oR2vH9tK1oM', field_sign: 'shuoming', title: '备注说明', maxNum: 500 },
  {
    ...typed, element: 'File', id: 'rJ5gH4mT7vM', field_sign: 'fujian', title: '附件', paralanguage: '计划附件',
    limit: 20, fileSize: 10, onlyPictures: true, value: [],
  },
]

export const PLAN_LISTS = { datePlan: 'month', departmentPlan: 'depart' } as const satisfies ListKeys

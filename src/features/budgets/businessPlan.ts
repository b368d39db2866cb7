// The records of the business plan application, and what their form does by itself.
import { cellBySign, type Form, type FormOptions } from '@/engines/forms'
import { builtInRecords, listFieldsOf } from '@/engines/records'
import { amountToEdit, finishedAmount, readAmount, sumOfAmounts } from '@/lib'
import { operatePlanPoolApi, type FormField } from '@/server'
import { BLANK_PLANS, businessPlanFields, PLAN_LISTS, type PlanRow } from './businessPlanFields'

type PlanType = keyof typeof BLANK_PLANS

export const planTypeOf = (rows: readonly PlanRow[]): PlanType => (rows.length === 12 ? '月' : '季')

export const totalOf = (rows: readonly PlanRow[]) => sumOfAmounts(rows.map(({ jihuajine }) => jihuajine))

const areRows = (value: unknown): value is PlanRow[] => Array.isArray(value)

export function rowsIn(fields: readonly FormField[], sign: keyof typeof PLAN_LISTS): PlanRow[] {
  const value = fields.find(({ field_sign }) => field_sign === sign)?.value
  return areRows(value) ? value : []
}

/** The text of an amount when its input is entered, and when it is left. What is no amount stays, to be corrected. */
export const typedAmount = (text: string) => amountToEdit(text) || (text && '0')
export const leftAmount = (text: string) => text && finishedAmount(text)

const isFilled = (row: PlanRow) => row.kemu !== '' && row.jihuajine !== ''

/** Why these plans cannot be saved, if they cannot. */
export function validate(fields: readonly FormField[]): string | undefined {
  const [plan, departments] = [rowsIn(fields, 'datePlan'), rowsIn(fields, 'departmentPlan')]
  const type = planTypeOf(plan)
  if (plan.some(({ jihuajine }) => jihuajine === '')) return `${type}度计划金额不能为空, 请检查`
  const unreadable = [...plan, ...departments].find(({ jihuajine }) => readAmount(jihuajine) === undefined)
  if (unreadable) return `请正确输入【${unreadable.kemu}】`

  const isSplitWhole = totalOf(plan) === totalOf(departments)
  for (const row of departments) {
    if (row.jihuajine !== '' && row.kemu === '') return '部门计划中已填写金额，部门不能为空, 请检查'
    if (row.jihuajine === '' && row.kemu !== '') return '部门计划中已选择部门，金额不能为空, 请检查'
    if (isFilled(row) && !isSplitWhole) return `${type}度计划和部门计划金额不一致，请检查`
  }
  return undefined
}

/** The monthly rows while the plan is quarterly, or the other way round. They return when the user switches back. */
const shelvedRows = new WeakMap<FormField, PlanRow[]>()

export function choosePlanType(form: Form, type: PlanType): void {
  const plan = cellBySign(form, 'datePlan')
  const rows = rowsIn(form.fields.value, 'datePlan')
  if (!plan || planTypeOf(rows) === type) return
  plan.compute(shelvedRows.get(plan.field) ?? BLANK_PLANS[type])
  shelvedRows.set(plan.field, rows)
}

function usePlanRules(getForm: () => Form): FormOptions {
  function nameByType(): void {
    const fields = getForm().fields.value
    const caption = fields.find(({ field_sign }) => field_sign === 'shijianjihua')
    if (caption) caption.title = `${planTypeOf(rowsIn(fields, 'datePlan'))}度计划`
  }
  return { script: 'runsInRowEditors', faultOf: validate, afterChange: nameByType }
}

const SEARCHED = ['plan_year', 'dengjiren', 'dengjiriqi']

const listFields = listFieldsOf(
  businessPlanFields.filter(({ field_sign }) => SEARCHED.includes(field_sign)),
  { showsOpenEnd: true },
)

export const businessPlan = builtInRecords({
  fields: businessPlanFields,
  listKeys: PLAN_LISTS,
  useRules: usePlanRules,
  fetchRecord: operatePlanPoolApi.getOperatePlanDetail,
  save(body, arrival, { fields }) {
    const detail = { ...body.detail, depart: rowsIn(fields, 'departmentPlan').filter(isFilled) }
    // For a new plan, the server wants only the ids of the files; for a changed plan, the files themselves.
    const files = body.id && { fujian: fields.find(({ field_sign }) => field_sign === 'fujian')?.value }
    return operatePlanPoolApi.saveOperatePlan({ ...body, ...files, detail }, arrival)
  },
  fetchList: (query) => operatePlanPoolApi.getOperatePlanList({ ...query, page_size: 10 }),
  listFields: () => listFields,
  remove: (ids, owner) => operatePlanPoolApi.deleteOperatePlan({ ...owner, ids: ids.join() }),
})

// The records of the budget change application, and what their form does by itself.
import { cellBySign, sumOfAmounts, type Form, type FormOptions } from '@/engines/forms'
import { builtInRecords, listFieldsOf } from '@/engines/records'
import { budgetBondApi, recordRequests, type FormField, type ProjectBudget } from '@/server'
import { onShow } from '@/shell'
import { BUDGET_LISTS, budgetChangeFields } from './budgetChangeFields'

const PROJECT_FIELD = 'nD6gAYn4Bbi'
const PROJECT_SOURCE = 'source_prj_code'
const BUDGETED = ['beizhu', 'chengbenkongzhihongxian', 'jishuifangshi', 'shuilv', 'yusuanjine']

/** What all rows of the three cost lists add up to. */
export function sumBudgetAmount(fields: readonly FormField[]): number | string {
  return sumOfAmounts(
    fields.flatMap((field) =>
      field.element === 'List' ? field.listData.rowData.map((row) => row.xiaoji) : [],
    ),
  )
}

/** Puts a project's budget into the form; with `keepsEntries`, only where the user has entered nothing yet. */
export function takeBudget(form: Form, budget: ProjectBudget, keepsEntries: boolean): void {
  const cellFor = (sign: string) => {
    const cell = cellBySign(form, sign)
    return keepsEntries && cell?.isTouched ? undefined : cell
  }
  for (const sign of BUDGETED) cellFor(sign)?.write(budget.main?.[sign] || '')
  for (const [sign, key] of Object.entries(BUDGET_LISTS)) {
    const field = cellFor(sign)?.field
    if (field?.element === 'List') field.listData.rowData = budget[key] ?? []
  }
}

function useBudgetRules(getForm: () => Form): FormOptions {
  let lastAsked = 0

  /** The budget amount follows the rows. */
  function followRows(): void {
    const amount = cellBySign(getForm(), 'yusuanjine')
    if (amount?.isEditable) amount.write(sumBudgetAmount(getForm().fields.value))
  }

  /** Starts from the budget of the project that the form shows. The newest answer counts. */
  async function getBudgetInfo(keepsEntries: boolean): Promise<void> {
    const [form, asked] = [getForm(), ++lastAsked]
    const project_sn = cellBySign(form, 'project_sn')?.text ?? ''
    const { data } = await budgetBondApi.api_budget_select({ project_sn })
    if (asked === lastAsked) takeBudget(form, data, keepsEntries)
  }

  // The rows are edited on a page above.
  onShow((reason) => reason === 'page' && followRows())

  return {
    script: 'runsOnShow',
    formjsFun: ({ element }) => element === 'List' && followRows(),
    made: [{ values: ['yusuanjine'], of: Object.keys(BUDGET_LISTS), make: followRows }],
    bringbackChange: ({ id }) => id === PROJECT_FIELD && getBudgetInfo(false),
    sourceDataChange: ({ id }) => id === PROJECT_SOURCE && getBudgetInfo(true),
  }
}

const ownListFields = listFieldsOf(budgetChangeFields)

export const budgetChange = builtInRecords({
  fields: budgetChangeFields,
  listKeys: BUDGET_LISTS,
  useRules: useBudgetRules,
  fetchRecord: (key, isQuiet) => recordRequests.fetchBudgetChange(key, { inBackground: isQuiet }),
  save: budgetBondApi.api_save,
  fetchList: budgetBondApi.api_get_list,
  listFields: (served = ownListFields) => served,
  remove: (ids, owner) => recordRequests.removeBudgetChanges({ ...owner, id: ids.join() }),
})

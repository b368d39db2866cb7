// The records of the budget change application, and what their form does by itself.
import { cellBySign, type Form } from '@/engines/forms'
import { builtInRecords, listFieldsOf, type RecordRules } from '@/engines/records'
import { amountOf, deepCloneByJSON, isSameData, sumOfAmounts } from '@/lib'
import { budgetBondApi, recordRequests, reportUnhandled } from '@/server'
import type { FormField, ProjectBudget } from '@/server'
import { onSuspend, refuse, showToast, useOwnPage } from '@/shell'
import { isSure } from '@/store'
import { BUDGET_LISTS, budgetChangeFields } from './budgetChangeFields'

const PROJECT_FIELD = 'nD6gAYn4Bbi'
const PROJECT_SOURCE = 'source_prj_code'
const BUDGETED = ['beizhu', 'chengbenkongzhihongxian', 'jishuifangshi', 'shuilv', 'yusuanjine']
const COSTS = Object.keys(BUDGET_LISTS)

/** What all rows of the three cost lists add up to. */
export function sumBudgetAmount(fields: readonly FormField[]): number | string {
  return sumOfAmounts(
    fields.flatMap((field) =>
      field.element === 'List' ? field.listData.rowData.map((row) => row.xiaoji) : [],
    ),
  )
}

/** What a form takes of a project's budget, without the keys that the server adds to its rows. */
const startOf = ({ main, ...lists }: ProjectBudget) => [
  BUDGETED.map((sign) => main?.[sign]),
  Object.values(BUDGET_LISTS).map((key) =>
    lists[key]?.map(({ kemu, zhanhetongbili, xiaoji }) => [kemu, zhanhetongbili, xiaoji]),
  ),
]

/** Puts a project's budget into the form. What the user has entered meanwhile stays. */
function takeBudget(form: Form, budget: ProjectBudget): void {
  const amount = cellBySign(form, 'yusuanjine')
  const ownSum = sumBudgetAmount(form.fields.value)
  const followsRows = ownSum !== 0 && amountOf(amount?.value).eq(ownSum)
  for (const sign of BUDGETED) {
    const cell = cellBySign(form, sign)
    if (cell && ['', '0'].includes(cell.text)) cell.compute(budget.main?.[sign] || '')
  }
  for (const [sign, key] of Object.entries(BUDGET_LISTS)) {
    const field = cellBySign(form, sign)?.field
    if (field?.element === 'List') field.listData.rowData.unshift(...(budget[key] ?? []))
  }
  if (followsRows) amount?.compute(sumBudgetAmount(form.fields.value))
}

function reportFailure(error: unknown): false {
  reportUnhandled(error)
  return false
}

function useBudgetRules(getForm: () => Form): RecordRules {
  const { takeKept, isSaving } = useOwnPage()
  const cell = (sign: string) => cellBySign(getForm(), sign)
  /** The project's budget is still to be loaded. Saved without it, one new row would replace the whole budget. */
  let isOwed = takeKept('isBudgetOwed') === true
  let lastAsked = 0
  /** The project's budget as it was when the form started from it. Not known for a saved change. */
  let start = takeKept('budgetStart')
  /** What `look` gave the last time. */
  let seen: ReturnType<typeof look> | undefined

  const look = () => ({
    project: cell('project_sn')?.text ?? '',
    keys: COSTS.map((sign) => cell(sign)?.key).join(),
    sum: sumBudgetAmount(getForm().fields.value),
  })
  const fetchPresent = async () =>
    (await budgetBondApi.api_budget_select({ project_sn: look().project })).data
  const addUp = () => cell('yusuanjine')?.compute(sumBudgetAmount(getForm().fields.value))

  /** A stored or typed amount stays until the sum of the rows changes. */
  function addUpIfChanged(): void {
    const now = look()
    if (seen?.keys === now.keys && seen.sum !== now.sum) addUp()
    seen = now
  }

  function startFrom(form: Form, budget: ProjectBudget): void {
    start = deepCloneByJSON(startOf(budget))
    takeBudget(form, budget)
    seen = look()
  }

  const dropBudget = () => [...BUDGETED, ...COSTS].forEach((sign) => cell(sign)?.empty())

  /** A change replaces the whole budget. It would undo a colleague's change that was approved after this one was begun. */
  async function keepBudgetPresent(): Promise<boolean> {
    if (!start) return true
    const form = getForm()
    const budget = await fetchPresent()
    if (isSameData(startOf(budget), start)) return true
    const question = '项目预算在您填写期间已变更，是否从最新预算重新填写？已填写的预算内容将不再保留。'
    if (!(await isSure(question)) || !form.isOpen()) return false
    dropBudget()
    startFrom(form, budget)
    showToast('已载入最新预算')
    return false
  }

  /** Starts from the budget of the form's project. The newest request counts. Each save repeats it until it succeeds. */
  function getBudgetInfo(): void {
    const form = getForm()
    const asked = ++lastAsked
    isOwed = true

    async function fetchBudget(): Promise<boolean> {
      if (asked !== lastAsked || !isOwed) return true
      const budget = await fetchPresent()
      if (asked !== lastAsked) return true
      isOwed = false
      startFrom(form, budget)
      // The user has not seen the budget yet that would be saved.
      if (isSaving()) refuse('项目预算已载入，请核对后再次提交')
      return !isSaving()
    }

    form.waitFor(() => fetchBudget().catch(reportFailure))
  }

  /** After the user has picked another project, its budget replaces that of the last one. */
  function replaceBudget(): void {
    const isOther = look().project !== seen?.project
    if (isOther) dropBudget()
    seen = look()
    if (isOther || isOwed) getBudgetInfo()
  }

  onSuspend(() => {
    const isTouched = getForm().cells.value.some((held) => held.isTouched)
    return { ...(isOwed && { isBudgetOwed: true }), ...(isTouched && { budgetStart: start }) }
  })

  return {
    script: 'runsOnShow',
    derive() {
      addUpIfChanged()
      // The budget was still missing when the app was reloaded.
      if (isOwed && lastAsked === 0 && seen?.project) getBudgetInfo()
    },
    made: [{ values: ['yusuanjine'], of: COSTS, make: addUp }],
    bringbackChange: ({ id }) => id === PROJECT_FIELD && replaceBudget(),
    sourceDataChange: ({ id }) => id === PROJECT_SOURCE && getBudgetInfo(),
    mayBeSent: () => keepBudgetPresent().catch(reportFailure),
  }
}

const ownListFields = listFieldsOf(budgetChangeFields)

export const budgetChange = builtInRecords({
  fields: budgetChangeFields,
  listKeys: BUDGET_LISTS,
  useRules: useBudgetRules,
  fetchRecord: recordRequests.fetchBudgetChange,
  save: budgetBondApi.api_save,
  fetchList: budgetBondApi.api_get_list,
  listFields: (served = ownListFields) => served,
  remove: (ids, owner, arrival) => recordRequests.removeBudgetChanges({ ...owner, id: ids.join() }, arrival),
})

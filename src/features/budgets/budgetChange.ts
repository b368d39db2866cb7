// The records of the budget change application, and what their form does by itself.
import { cellBySign, type Form } from '@/engines/forms'
import { builtInRecords, listFieldsOf, type RecordRules } from '@/engines/records'
import { isSameData, sumOfAmounts } from '@/lib'
import { budgetBondApi, isRefusal, recordRequests, reportUnhandled } from '@/server'
import type { FormField, ProjectBudget } from '@/server'
import { onSuspend, refuse, useOwnPage } from '@/shell'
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

const OWED = 'owed'
const LOADED = '项目预算已载入，请核对后再次提交'

function useBudgetRules(getForm: () => Form): RecordRules {
  const cell = (sign: string) => cellBySign(getForm(), sign)
  /** The project's budget when the form started from it. `OWED` until it is loaded, and nothing for a saved change. */
  let start = useOwnPage().takeKept('budgetStart')
  /** What `look` gave the last time. */
  let seen: ReturnType<typeof look> | undefined

  const look = () => ({
    project: cell('project_sn')?.text ?? '',
    keys: COSTS.map((sign) => cell(sign)?.key).join(),
    sum: sumBudgetAmount(getForm().fields.value),
  })
  const addUp = () => cell('yusuanjine')?.compute(sumBudgetAmount(getForm().fields.value))

  /** A stored or typed amount stays until the sum of the rows changes. */
  function addUpIfChanged(): void {
    const now = look()
    if (seen?.keys === now.keys && seen.sum !== now.sum) addUp()
    seen = now
  }

  /** No budget has come: it is still to be loaded, or the project has none yet. */
  const lacksBudget = () => start === OWED || isSameData(start, startOf({}))

  async function fetchPresent(): Promise<ProjectBudget> {
    try {
      return (await budgetBondApi.api_budget_select({ project_sn: look().project })).data ?? {}
    } catch (error) {
      // It may be refused because the project has no budget yet, and the first one has to get through.
      if (isRefusal(error) && lacksBudget()) return {}
      throw error
    }
  }

  /** Puts the project's budget into the form. What the user has entered meanwhile stays. */
  function startFrom(budget: ProjectBudget): void {
    start = startOf(budget)
    const blank = BUDGETED.filter((sign) => ['', '0'].includes(cell(sign)?.text ?? ''))
    for (const sign of blank) cell(sign)?.compute(budget.main?.[sign] || '')
    for (const [sign, key] of Object.entries(BUDGET_LISTS)) {
      const field = cell(sign)?.field
      if (field?.element === 'List') field.listData.rowData.unshift(...(budget[key] ?? []))
    }
    // Whoever has entered rows before may have entered the whole budget, and would double it.
    if (seen?.sum && seen.sum !== look().sum) refuse(LOADED)
    if (blank.includes('yusuanjine')) seen = look()
  }

  /** Starts from the budget of the form's project. If the connection is lost, the next save asks for it again. */
  async function getBudgetInfo(): Promise<void> {
    const { project } = look()
    start = OWED
    const budget = await fetchPresent().catch(reportUnhandled)
    if (budget && start === OWED && look().project === project) startFrom(budget)
  }

  const dropBudget = () => [...BUDGETED, ...COSTS].forEach((sign) => cell(sign)?.empty())

  /** After a pick, the project's budget replaces that of the last project. What was entered without a project stays. */
  function replaceBudget(): void {
    const isOther = look().project !== seen?.project
    if (isOther && seen?.project) dropBudget()
    seen = look()
    if (isOther || lacksBudget()) void getBudgetInfo()
  }

  /** A change replaces the whole budget. Without the present one, it would undo what others have changed. */
  async function mayBeSent(): Promise<boolean> {
    if (!start) return true
    const budget = await fetchPresent()
    if (isSameData(startOf(budget), start)) return true
    if (!lacksBudget()) {
      const question = '项目预算在您填写期间已变更，是否按最新预算重新填写？已填写的预算内容将不再保留。'
      if (!(await isSure(question)) || !getForm().isOpen()) return false
      dropBudget()
    }
    startFrom(budget)
    refuse(LOADED)
    return false
  }

  /** The user has to see the budget before a save. It also brings values without which the form would be refused. */
  function faultOf() {
    if (start !== OWED) return undefined
    void getBudgetInfo()
    return '正在载入项目预算，请核对后再次提交'
  }

  onSuspend(() =>
    getForm().fields.value.some(({ isTouched }) => isTouched) ? { budgetStart: start } : undefined,
  )

  return {
    script: 'runsOnShow',
    afterChange: addUpIfChanged,
    formulas: { yusuanjine: sumBudgetAmount },
    bringbackChange: ({ id }) => id === PROJECT_FIELD && replaceBudget(),
    sourceDataChange: ({ id }) => id === PROJECT_SOURCE && getBudgetInfo(),
    faultOf,
    mayBeSent,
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
  remove: (ids, owner) => recordRequests.removeBudgetChanges({ ...owner, id: ids.join() }),
})

// What projects may cost, and how that changes.
import type { ListRow, ProjectBudget } from '@/server/types'
import { BUDGET_LISTS } from '../../../src/features/budgets/budgetChangeFields.ts'
import { signedInUser, text, type Area, type Call } from '../../call.ts'
import { addApplication, builtIn, MONEY } from '../applications/seed.ts'
import { builtInRecords } from '../records/builtIn.ts'
import { STATUS } from '../records/runFlow.ts'
import { applicationOfRecord } from '../records/savedRecords.ts'
import type { SavedRecord } from '../records/world.ts'
import { BUDGET_CHANGE, budgetChange } from './budgetChange.ts'
import { BUSINESS_PLAN, businessPlan, savePlan, plans } from './businessPlan.ts'
import { seedBudgets } from './seed.ts'

const changes = builtInRecords(BUDGET_LISTS)

const approvedAt = ({ flow }: SavedRecord) =>
  Math.max(...flow.flatMap(({ steps }) => steps.map(({ time }) => time)))

/** The last change that has been approved is a project's budget. */
function budgetOf(call: Call): ProjectBudget {
  const [{ currentCompanyId }, sn] = [signedInUser(call), text(call, 'project_sn')]
  const [last] = call.world.records
    .filter(({ status, main }) => status === STATUS.passed && main.project_sn === sn)
    .filter((record) => {
      const { app_name, companyId } = applicationOfRecord(call.world, record)
      return app_name === BUDGET_CHANGE && companyId === currentCompanyId
    })
    .sort((one, other) => approvedAt(other) - approvedAt(one))
  const rowsOf = (sign: string) =>
    last?.tables[sign]?.map((row): ListRow => ({ ...row, id: undefined, pk_id: '' }))
  return {
    main: last?.main,
    labor: rowsOf('child_ysbg_laowu'),
    material: rowsOf('child_ysbg_cailiao'),
    other: rowsOf('child_ysbg_qita'),
  }
}

export const budgets = {
  seed(world) {
    addApplication(world, {
      ...builtIn('budgetChange/budgetChangeIndex'),
      app_name: BUDGET_CHANGE,
      app_group: MONEY,
      icon_url: 'icon-fund',
      icon_color: '#1466eb',
      describe: '项目预算的编制与变更',
      form: budgetChange,
    })
    addApplication(world, {
      ...builtIn('businessPlan/businessPlanIndex'),
      app_name: BUSINESS_PLAN,
      app_group: MONEY,
      icon_url: 'icon-project',
      icon_color: '#f08200',
      describe: '年度经营计划及其部门分解',
      form: businessPlan,
    })
    seedBudgets(world)
  },

  answers: {
    api: {
      'POST /application/budget_change/save': changes.save,
      'POST /application/budget_change/list': changes.list,
      'POST /application/budget_change/del': (call) => changes.remove(call, 'id'),
      'GET /application/budget_change/edit': changes.view,
      'GET /application/budget_change/select': (call) => ({ data: budgetOf(call) }),

      'POST /application/operate_plan/save': savePlan,
      'GET /application/operate_plan/lists': plans.list,
      'GET /application/operate_plan/item': plans.view,
      'POST /application/operate_plan/del': (call) => plans.remove(call, 'ids'),
    },
  },
} satisfies Area

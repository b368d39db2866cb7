// What projects may cost, and how that changes.
import type { ListRow, ProjectBudget } from '@/server/types'
import { BUDGET_LISTS } from '../../../src/features/budgets/budgetChangeFields.ts'
import type { Area, Call } from '../../call.ts'
import { addApplication, builtIn, MONEY } from '../applications/seed.ts'
import { budgetOf } from '../projects/sources.ts'
import { projectOf } from '../projects/world.ts'
import { builtInRecords } from '../records/builtIn.ts'
import { approvedChange } from './approvedChange.ts'
import { BUDGET_CHANGE, budgetChange } from './budgetChange.ts'
import { BUSINESS_PLAN, businessPlan, savePlan, plans } from './businessPlan.ts'
import { monitoringAnswers } from './monitoring.ts'
import { seedBudgets } from './seed.ts'

const changes = builtInRecords(BUDGET_LISTS)

/** What the next change of a project starts from. */
function presentBudget(call: Call): ProjectBudget {
  const { sn } = projectOf(call)
  const change = approvedChange(call.world, sn)
  const rowsOf = (sign: string) =>
    change?.tables[sign]?.map((row): ListRow => ({ ...row, id: undefined, pk_id: '' }))
  return {
    main: change?.main ?? { ...budgetOf(call.world, sn) },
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
    addApplication(world, {
      ...builtIn('budgetcheck'),
      app_name: '预算监控',
      app_group: MONEY,
      icon_url: 'icon-contract',
      icon_color: '#e5484d',
      describe: '预算、合同与付款的对照',
    })
    seedBudgets(world)
  },

  answers: {
    api: {
      ...monitoringAnswers,

      'POST /application/budget_change/save': changes.save,
      'POST /application/budget_change/list': changes.list,
      'POST /application/budget_change/del': (call) => changes.remove(call, 'id'),
      'GET /application/budget_change/edit': changes.view,
      'GET /application/budget_change/select': (call) => ({ data: presentBudget(call) }),

      'POST /application/operate_plan/save': savePlan,
      'GET /application/operate_plan/lists': plans.list,
      'GET /application/operate_plan/item': plans.view,
      'POST /application/operate_plan/del': (call) => plans.remove(call, 'ids'),
    },
  },
} satisfies Area

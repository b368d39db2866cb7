import type { ListRow } from '@/server/types'
import { decimalMath, toFixedCopy } from '../../../src/lib/decimal.ts'
import { DAY, dateText, HOUR } from '../../../src/lib/time.ts'
import { BLANK_PLANS } from '../../../src/features/budgets/businessPlanFields.ts'
import { DEMO_PEOPLE, DEPARTMENTS, QINGLING } from '../../people.ts'
import { addDictionaries } from '../dictionary/seed.ts'
import { projectAt } from '../projects/contracts.ts'
import { budgetOf } from '../projects/sources.ts'
import { addRecord, type Story } from '../records/seed.ts'
import { dayIn, type World } from '../../world.ts'
import { BUDGET_CHANGE } from './budgetChange.ts'
import { BUSINESS_PLAN } from './businessPlan.ts'
import { tightBudget } from './monitoring.ts'

const { manager, projectHead, foreman } = DEMO_PEOPLE

const DICTIONARIES = {
  tax_mode: '一般计税 简易计税',
  construction_type: '钢筋 木工 砌筑 架子 抹灰',
  other_course: '办公费 差旅费 水电费 检测费 管理费',
}

/** The subjects of each list with their amounts in yuan. */
type Costs = Partial<Record<'laowu' | 'cailiao' | 'qita', Record<string, number>>>

/** A budget change of the project at `place` among the company's. */
export function budgetChangeOf(world: World, place: number, costs: Costs, own: Partial<Story> = {}): Story {
  const { project_sn, xiangmumingcheng, hetongbianhao, hetongmingcheng, hetongzongjine } = projectAt(
    world,
    place,
  )
  const rowsOf = (amounts: Record<string, number> = {}): ListRow[] =>
    Object.entries(amounts).map(([kemu, amount]) => ({
      kemu,
      zhanhetongbili: toFixedCopy(decimalMath.div(amount * 100, hetongzongjine)),
      xiaoji: toFixedCopy(amount),
    }))
  const amounts = Object.values(costs).flatMap((subjects) => Object.values(subjects))
  const day = dateText(world.now() - (own.age ?? 0))
  return {
    app_name: BUDGET_CHANGE,
    by: projectHead.id,
    picks: { budget_check: [manager.id] },
    tables: {
      child_ysbg_laowu: rowsOf(costs.laowu),
      child_ysbg_cailiao: rowsOf(costs.cailiao),
      child_ysbg_qita: rowsOf(costs.qita),
    },
    ...own,
    main: {
      dengjirenid: projectHead.id,
      dengjiren: projectHead.username,
      dengjiriqi: day,
      project_sn,
      xiangmumingcheng,
      hetongbianhao,
      hetongmingcheng,
      hetongjine: hetongzongjine,
      jishuifangshi: '一般计税',
      shuilv: '9',
      chengbenkongzhihongxian: '15',
      beizhu: '',
      yusuanjine: toFixedCopy(decimalMath.sum(amounts)),
      fujian: [],
      ...own.main,
    },
  }
}

/** A monthly plan of so much for each month, all of it in one department. */
export function planOf(plan_year: string, monthly: number, own: Partial<Story> = {}): Story {
  const month = toFixedCopy(monthly)
  const department = `${QINGLING}${DEPARTMENTS.工程部}`
  const main = {
    plan_year,
    dengjirenid: manager.id,
    dengjiren: manager.username,
    dengjiriqi: `${plan_year}-01-01`,
    datePlan: BLANK_PLANS.月.map(({ kemu }) => ({ kemu, jihuajine: month })),
    departmentPlan: [
      { kemu: '工程部', kemuid: department, parent_id: '', jihuajine: toFixedCopy(monthly * 12) },
    ],
    shuoming: '',
    fujian: [],
  }
  return {
    app_name: BUSINESS_PLAN,
    by: manager.id,
    picks: { plan_check: [manager.id] },
    ...own,
    main: { ...main, ...own.main },
  }
}

export function seedBudgets(world: World): void {
  addDictionaries(world, DICTIONARIES)

  const approved = { passes: Infinity }
  for (const place of [0, 1]) {
    // What the project began with, by subjects.
    const { yusuanjine = '0' } = budgetOf(world, projectAt(world, place).project_sn) ?? {}
    const part = (share: number) => Math.round(Number(yusuanjine) * share)
    const [labor, steel, concrete] = [part(0.35), part(0.3), part(0.25)]
    const rest = decimalMath.sub(yusuanjine, labor + steel + concrete)
    const costs = {
      laowu: { 钢筋: labor },
      cailiao: { 钢材: steel, 商品混凝土: concrete },
      qita: { 管理费: rest },
    }
    addRecord(world, budgetChangeOf(world, place, costs, { ...approved, age: 45 * DAY }))
  }
  addRecord(world, budgetChangeOf(world, 7, tightBudget(world, QINGLING, 7), { ...approved, age: 30 * DAY }))
  const school = { laowu: { 砌筑: 1_090_000 }, cailiao: { 水泥: 2_180_000 }, qita: { 检测费: 218_000 } }
  addRecord(world, budgetChangeOf(world, 2, school, { by: foreman.id, age: 3 * HOUR }))
  const year = Number(dayIn(world, 0).slice(0, 4))
  addRecord(world, planOf(`${year - 1}`, 4_000_000, { ...approved, age: 365 * DAY }))
  addRecord(world, planOf(`${year}`, 4_500_000, { age: 2 * DAY }))
}

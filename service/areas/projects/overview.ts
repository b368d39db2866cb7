// The tabs of a project's overview, and the pages right behind them.
import type {
  CostDetail,
  FundDetail,
  MonthFund,
  OpenOfAll,
  ProjectCost,
  ProjectFund,
  ProjectListRow,
  ProjectOperation,
  ProjectSurvey,
  Trend,
  WorkerOverview,
} from '@/server/types'
import { toWan } from '../../../src/lib/decimal.ts'
import { DAY } from '../../../src/lib/time.ts'
import { text, type Answers, type Call } from '../../call.ts'
import { dayIn } from '../../world.ts'
import { totalTrend } from '../construction/figures.ts'
import { findConstruction } from '../construction/world.ts'
import { isOnSite, workersOf } from '../workers/world.ts'
import { groupBy, minus, pick, rate, sum, type Entry, type Side } from './books.ts'
import {
  contractOf,
  COST_SIGNS,
  costsOf,
  fundsOf,
  ledgerOf,
  profitOf,
  progressOf,
  totalsOf,
  type Ledger,
} from './figures.ts'
import { isQuality, rowOf } from './lists.ts'
import { behindTabs } from './rights.ts'
import { monthOf, monthsOf, trendOf } from './trends.ts'

const daysBetween = (start: string, end: string) =>
  Math.round((Date.parse(end) - Date.parse(start)) / DAY) + 1

function openOfAll(entries: Entry[]): OpenOfAll {
  return `${entries.filter(({ record }) => !record.reply).length}/${entries.length}`
}

function periodsOf({ world, project, books }: Ledger) {
  const { start, end, finishedOn } = project
  const began = pick(books, 'start')
    .map(({ record }) => String(record.main.kaigongriqi))
    .sort()[0]
  const until = finishedOn ?? dayIn(world, 0)
  return {
    kaigongriqi: start,
    jungongriqi: end,
    contract_time: daysBetween(start, end),
    actual_start_date: began,
    actual_end_date: finishedOn,
    construction_days: began ? daysBetween(began, until) : 0,
    finish_status: finishedOn ? 1 : 0,
    delay: began && until > end ? daysBetween(end, until) - 1 : 0,
  }
}

/** Month by month, what was to be done and what has been. */
function progressTrend({ world, sn }: Ledger): Trend {
  const construction = findConstruction(world, sn)
  if (!construction) return { xAxis: [], series: [] }
  const { xAxis, series } = totalTrend(construction)
  return {
    xAxis,
    series: series.map(({ name, data }, index) => ({ name, type: index ? 'line' : 'bar', data })),
  }
}

function surveyOf(ledger: Ledger): ProjectSurvey {
  const { world, sn, project, books } = ledger
  const count = (deed: Entry['deed']) => pick(books, deed).length
  const findings = pick(books, 'finding')
  const { total, output, outputRate } = contractOf(ledger)
  const confirmed = pick(books, 'done', '分包')
  const trend = trendOf({ 对甲产值: pick(books, 'output'), 对乙产值: confirmed }, { type: 'line' })
  return {
    xiangmuguishu: project.owner,
    jianzhuleixing: project.type,
    project_num: world.projectStaff.filter((held) => held.project_sn === sn && held.staff_status === 1)
      .length,
    team_num: new Set(workersOf(world, sn).map(({ labor_team_name }) => labor_team_name)).size,
    project_datum: count('document'),
    project_safety: openOfAll(findings.filter((entry) => !isQuality(entry))),
    project_quality: openOfAll(findings.filter(isQuality)),
    project_complain: openOfAll(pick(books, 'complaint')),
    project_visa: count('visa'),
    start_num: count('start'),
    reward_num: count('reward'),
    ...periodsOf(ledger),
    describe: {
      head: '项目的基本情况，以及现场各类记录的数量。带“/”的为未整改数与总数。',
      schedule: '按各部位上报的进度，以工程量加权计算。',
      project_output_value: '对甲产值为建设单位确认的产值，对乙产值为确认给分包单位的产值。',
    },
    echart: {
      ...progressOf(ledger),
      progress_trend: progressTrend(ledger),
    },
    output: {
      echart: {
        ...trend,
        series: trend.series.map((series) => ({
          ...series,
          data: series.data.map((amount) => toWan(amount)),
        })),
      },
      outputA: toWan(output),
      outputB: toWan(sum(confirmed)),
      outputRateA: outputRate,
      outputRateB: rate(sum(confirmed), total),
      remind: Number(sum(confirmed)) > Number(output) ? '对乙产值已超过对甲产值，请核实。' : '',
    },
  }
}

function costOf(ledger: Ledger): ProjectCost {
  const { budgetCost, budgetRate, red, dynamicRate } = profitOf(ledger)
  return {
    echart: trendOf({ 实际成本: costsOf(ledger) }, { type: 'line', isRunning: true }),
    budget_cost: budgetCost,
    budget_profit_rate: budgetRate,
    cost_warn_red: red,
    actual_cost: sum(costsOf(ledger)),
    dynamic_profit_rate: dynamicRate,
    describe: {
      head: '按月累计的实际成本。',
      budget: '预算变更单中审定的成本总额。',
      budget_profit: '（合同总金额 - 预算成本）÷ 合同总金额',
      budget_red: '动态利润率低于该值时需要预警。',
      actual: '入库、核量、分包产值、零星支出与间接费用之和。',
      dynamic_profit: '（合同总金额 - 材料、劳务与分包合同总金额）÷ 合同总金额',
    },
  }
}

/** By whom each kind of cost is listed, and under which name. */
const COST_GROUPS: Record<string, { side?: Side; nameOf: (entry: Entry) => unknown }> = {
  labor: { side: '劳务', nameOf: ({ record }) => record.main.shigongleixing ?? record.main.leixing },
  material: { side: '材料', nameOf: ({ record }) => record.main.cailiaofenlei ?? record.main.leixing },
  sub: { side: '分包', nameOf: ({ partner }) => partner },
  indirect: { nameOf: ({ partner }) => partner },
}

const costDetail = (kind: string) => (call: Call) => {
  const { side, nameOf } = COST_GROUPS[kind] ?? { nameOf: () => '' }
  const ledger = ledgerOf(call)
  const entries = side ? costsOf(ledger, side) : pick(ledger.books, 'indirect')
  const groups = [...groupBy(entries, (entry) => String(nameOf(entry)))]
  const month = dayIn(call.world, 0).slice(0, 7)
  return {
    data: {
      echart: trendOf({ 累计成本: entries }, { type: 'line', isRunning: true }),
      month: {
        key: groups.map(([name]) => name),
        value: groups.map(([, group]) => Number(sum(group.filter((entry) => monthOf(entry) === month)))),
        total: groups.map(([, group]) => Number(sum(group))),
      },
      describe: { trend: '各月累计发生的成本。', data: '本月成本为当月发生额，累计成本为开工至今的总额。' },
    } satisfies CostDetail,
  }
}

function fundOf(ledger: Ledger): ProjectFund {
  const { actual, plan } = fundsOf(ledger)
  const [moved, planned] = [totalsOf(actual), totalsOf(plan)]
  const { xAxis, series } = trendOf({ 收款: actual.receipt, 付款: actual.pay }, { type: 'line' })
  const [came = [], went = []] = series.map(({ data }) => data.map(String))
  const left = came.map((amount, index) => minus(amount, went[index] ?? '0'))
  return {
    echart: { xAxis, series: [...series, { name: '结余', type: 'bar', data: left }] },
    plan_total_receipt: planned.receipt,
    total_receipt: moved.receipt,
    plan_total_pay: planned.pay,
    total_pay: moved.pay,
    total_balance: planned.balance,
    balance: moved.balance,
    describe: {
      head: '每月实际的收款与付款。',
      plan_total_receipt: '各月资金计划中应收款之和。',
      total_receipt: '已登记的工程款收入之和。',
      plan_total_pay: '各月资金计划中各项费用之和。',
      total_pay: '已审批的付款与零星支出之和。',
      total_balance: '计划收款金额 - 计划付款金额',
      balance: '实际收款金额 - 实际付款金额',
    },
  }
}

function monthFund(ledger: Ledger, month: string): MonthFund {
  const figures = Object.entries(fundsOf(ledger)).map(([name, { receipt, pay }]) => {
    const within = {
      receipt: receipt.filter((entry) => monthOf(entry) === month),
      pay: pay.filter((entry) => monthOf(entry) === month),
    }
    return [name, totalsOf(within)] as const
  })
  return Object.fromEntries(figures)
}

function fundRecords({ books }: Ledger): FundDetail {
  const sporadic = (side: Side) =>
    pick(books, 'sporadic', side).map((entry): ProjectListRow => {
      const row = rowOf(entry)
      return { ...row, type: row.shenqingyuanyinjianshu, pay_money: entry.amount, shenqingriqi: entry.date }
    })
  return {
    receipt: pick(books, 'received').map((entry) => ({ ...rowOf(entry), laikuandanwei: entry.partner })),
    pay: pick(books, 'paid').map((entry) => {
      const row = rowOf(entry)
      return { ...row, fukuanjine: entry.amount, fukuanshuoming: row.yongtu, shenqingriqi: entry.date }
    }),
    lx_labor: sporadic('劳务'),
    lx_material: sporadic('材料'),
  }
}

function fundPlans({ books }: Ledger): FundDetail {
  const rows = pick(books, 'plan').map((entry) => {
    const row = rowOf(entry)
    return {
      ...row,
      yujihuikuanshijian: row.yuefen,
      shangbaoriqi: row.faqirq,
      beizhushuoming: row.beizhu,
      dangyuexiaoji: sum(COST_SIGNS.map((sign) => ({ amount: String(row[sign]) }))),
      shenqingriqi: row.faqirq,
    }
  })
  return { receipt: rows, pay: rows }
}

function operationOf(ledger: Ledger): ProjectOperation {
  const { first, visa, total, output, outputRate } = contractOf(ledger)
  const contract = pick(ledger.books, 'contract').at(-1)?.record
  return {
    echart: trendOf(
      { 合同金额: pick(ledger.books, 'contract'), 签证及补充: pick(ledger.books, 'visa') },
      { type: 'bar' },
    ),
    describe: {
      head: '每月签订的合同金额与签证补充金额。',
      contract_money: '与建设单位首次签订的合同金额。',
      visa_money: '已审批的签证与补充协议金额之和。',
      total_contract_money: '合同金额 + 签证及补充金额',
      schedule_rate: '现场上报的总完成比例。',
      output_rate: '累计完成产值 ÷ 合同总金额',
      total_output: '建设单位已确认的产值之和。',
    },
    data: {
      contract_money: first,
      visa_money: visa,
      total_contract_money: total,
      finish_output: output,
      schedule_rate: progressOf(ledger).total_rate,
      finish_output_rate: outputRate,
      contract: contract && { id: contract.id, ca_id: contract.ca_id },
    },
  }
}

function workersIn({ world, sn }: Ledger): WorkerOverview {
  const workers = workersOf(world, sn)
  const present = workers.filter((worker) => isOnSite(world, worker))
  const countOf = (key: 'labor_company' | 'labor_team_name') =>
    new Set(workers.map((worker) => worker[key])).size
  const xAxis = monthsOf(workers.map(({ work_time: date }) => ({ date })))
  const wasThere = (month: string) =>
    workers.filter(
      ({ work_time, leave_time }) =>
        work_time.slice(0, 7) <= month && (!leave_time || leave_time.slice(0, 7) >= month),
    )
  return {
    labor_num: countOf('labor_company'),
    labor_team_num: countOf('labor_team_name'),
    user_num: present.length,
    list_group: [...groupBy(present, ({ labor_type }) => labor_type)].map(([labor_type, group]) => ({
      labor_type,
      type_num: group.length,
    })),
    progress_trend: {
      title: '劳动力走势图',
      xAxis,
      series: [{ name: '在场人数', type: 'line', data: xAxis.map((month) => wasThere(month).length) }],
    },
  }
}

const answer = (compute: (ledger: Ledger) => object) => (call: Call) => ({ data: compute(ledgerOf(call)) })

export const overviewAnswers: Answers = {
  ...behindTabs(['survey'], {
    'GET /api/project_overview/index': answer(surveyOf),
    'GET /api/labor_user/index': answer(workersIn),
  }),

  ...behindTabs(['cost'], {
    'GET /api/project_cost/index': answer(costOf),
    'GET /api/project_cost/labor': costDetail('labor'),
    'GET /api/project_cost/material': costDetail('material'),
    'GET /api/project_cost/sub': costDetail('sub'),
    'GET /api/project_cost/indirect': costDetail('indirect'),
  }),

  ...behindTabs(['fund'], {
    'GET /api/project_fund/index': answer(fundOf),
    'GET /api/project_fund/detail': answer(fundRecords),
    'GET /api/project_fund/plan': answer(fundPlans),
    'GET /api/project_fund/month_list': (call) => ({ data: monthFund(ledgerOf(call), text(call, 'month')) }),
  }),

  ...behindTabs(['contract'], {
    'GET /api/project_operate/index': answer(operationOf),
    'GET /api/project_operate/production': answer(({ books }) =>
      pick(books, 'output').map((entry) => {
        const row = rowOf(entry)
        return { ...row, shangbaorenyuan: row.fqr, dengjiriqi: row.faqirq }
      }),
    ),
  }),
}

// The reports that a company may get. Each is computed when it is read, from the records behind the projects' figures.
import type { Measure, ReportItem, ReportSubscription } from '@/server/types'
import { toWan } from '../../../src/lib/decimal.ts'
import { dayIn, type World } from '../../world.ts'
import { isOnSite, workersOf } from '../workers/world.ts'
import { groupBy, pick, sum, type Dated, type Deed } from '../projects/books.ts'
import { contractOf, costsOf, fundsOf, type Ledger } from '../projects/figures.ts'
import { amountsBy, monthsOf } from '../projects/trends.ts'
import { constructionAnalysis } from './analysis.ts'
import { list, pairs, pillars, rankedPie, ranking, ring, type Amounts } from './blocks.ts'
import {
  civil,
  DEAL,
  FUND_COLUMNS,
  fundRows,
  largest,
  OUTPUT_FIELDS,
  outputRows,
  recentDeals,
  titleOf,
} from './rows.ts'
import { ledgerStatement } from './statement.ts'

export interface ReportDefinition extends Pick<ReportSubscription, 'report_id' | 'icon_url'> {
  report_name: string
  report_intro: string
  report_group: string
  /** Nobody has to agree. */
  isFree?: true
  /** The page that shows it, if it is not the common one. */
  url?: string
  draw: (ledgers: Ledger[], world: World) => unknown
}

export const REPORT_GROUPS = ['经营', '资金', '劳务', '现场'].map((dict_label, index) => ({
  dict_label,
  dict_value: String(index + 1),
}))

const MONTHS_SHOWN = 6

type Blocks = Omit<ReportItem, 'id'>[]
/** A report of blocks, which are numbered. */
const report =
  (blocksOf: (ledgers: Ledger[], world: World) => Blocks): ReportDefinition['draw'] =>
  (ledgers, world) =>
    blocksOf(ledgers, world).map((block, index): ReportItem => ({ ...block, id: `block${index}` }))

const entriesOf = (ledgers: Ledger[], deeds: Deed | Deed[]) =>
  ledgers.flatMap(({ books }) => pick(books, deeds))

/** In 万元, by the name that each entry's project or partner has. */
function amountsIn<Item>(
  items: Item[],
  nameOf: (item: Item) => string,
  entriesIn: (item: Item) => Dated[],
): Amounts {
  return Object.fromEntries(
    [...groupBy(items, nameOf)].map(([name, group]) => [name, toWan(sum(group.flatMap(entriesIn)))]),
  )
}

/** Up to this month, also where nothing has happened in it. */
function monthly(world: World, text: string, series: Record<string, Dated[]>, isStacked = false) {
  const today = { date: dayIn(world, 0) }
  const months = monthsOf([...Object.values(series).flat(), today]).slice(-MONTHS_SHOWN)
  const names = months.map((month) => `${Number(month.slice(5))}月`)
  const amounts = Object.entries(series).map(([name, entries]) => [
    name,
    amountsBy(months, entries).map(toWan),
  ])
  return pillars(text, names, Object.fromEntries(amounts) as Record<string, string[]>, isStacked)
}

/** Every kind of block. */
const dailyReport = report((ledgers, world) => {
  const top = largest(civil(ledgers))
  const contracts = top.map(contractOf)
  return [
    monthly(world, '月度产值与成本', {
      完成产值: entriesOf(ledgers, 'output'),
      发生成本: ledgers.flatMap((ledger) => costsOf(ledger)),
    }),
    ranking('市政事业部合同排名', top.map(titleOf), {
      原合同: contracts.map(({ first }) => toWan(first)),
      签证补充: contracts.map(({ visa }) => toWan(visa)),
    }),
    ring(
      '各部门产值',
      amountsIn(
        ledgers,
        ({ project }) => project.owner,
        ({ books }) => pick(books, 'output'),
      ),
    ),
    rankedPie(
      '各类建筑签约金额',
      amountsIn(
        ledgers,
        ({ project }) => project.type,
        ({ books }) => pick(books, 'contract'),
      ),
    ),
    pairs(
      '市政事业部收付款',
      ['已收', '已付'],
      fundRows(civil(ledgers)).map(({ project, receipt, pay }) => [project, toWan(receipt), toWan(pay)]),
    ),
    list('最近付款', 0, DEAL, recentDeals(ledgers), true),
    list('付款日程', 1, DEAL, recentDeals(ledgers)),
    list('资金结余', 2, FUND_COLUMNS, fundRows(ledgers)),
    list('产值完成', 3, OUTPUT_FIELDS, outputRows(ledgers)),
  ]
})

const workersBy = (world: World, ledgers: Ledger[], key: 'labor_team_name' | 'labor_type'): Amounts => {
  const present = ledgers
    .flatMap(({ sn }) => workersOf(world, sn))
    .filter((worker) => isOnSite(world, worker))
  return Object.fromEntries(
    [...groupBy(present, (worker) => worker[key])].map(([name, { length }]) => [name, String(length)]),
  )
}

const PERSONS: Measure[] = [{ kwValueFormatter: 'valueFormatterPerson', measureShow: true }]

// prettier-ignore
export const REPORTS: ReportDefinition[] = [
  {
    report_id: '1', report_name: '经营日报', report_intro: '产值、成本、收付款与各项目排名', report_group: '1',
    icon_url: 'icon-project-management', isFree: true, draw: dailyReport,
  },
  {
    report_id: '2', report_name: '合同签约月报', report_intro: '每月签约金额，以及各部门所占的份额', report_group: '1', isFree: true,
    draw: report((ledgers, world) => [
      monthly(world, '月度签约金额', { 施工合同: entriesOf(ledgers, 'contract'), 签证补充: entriesOf(ledgers, 'visa') }, true),
      ring('各部门签约金额', amountsIn(ledgers, ({ project }) => project.owner, ({ books }) => pick(books, ['contract', 'visa']))),
    ]),
  },
  {
    report_id: '3', report_name: '产值完成月报', report_intro: '各项目完成的产值与合同金额之比', report_group: '1',
    draw: report((ledgers, world) => [
      monthly(world, '月度完成产值', { 完成产值: entriesOf(ledgers, 'output') }),
      list('产值完成', 3, OUTPUT_FIELDS, outputRows(ledgers)),
    ]),
  },
  {
    report_id: '4', report_name: '资金周报', report_intro: '各项目本周的收款、付款与资金余额', report_group: '2',
    icon_url: 'icon-fund-management',
    draw: report((ledgers, world) => {
      const funds = ledgers.map((ledger) => fundsOf(ledger).actual)
      return [
        monthly(world, '月度收款与付款', { 收款: funds.flatMap(({ receipt }) => receipt), 付款: funds.flatMap(({ pay }) => pay) }),
        list('资金结余', 2, FUND_COLUMNS, fundRows(ledgers)),
        list('最近付款', 0, DEAL, recentDeals(ledgers), true),
      ]
    }),
  },
  {
    report_id: '5', report_name: '项目收支台账', report_intro: '每个项目的合同、产值、成本与收支明细', report_group: '2',
    url: '/pages/custom/statement', isFree: true, draw: ledgerStatement,
  },
  {
    report_id: '7', report_name: '劳务出勤月报', report_intro: '各班组每月的出勤人数与工时', report_group: '3',
    icon_url: 'icon-labor-management',
    draw: report((ledgers, world) => [
      { ...ring('各工种在场人数', workersBy(world, ledgers, 'labor_type')), measure: PERSONS },
      { ...rankedPie('各班组在场人数', workersBy(world, ledgers, 'labor_team_name')), measure: PERSONS, customRankUnit: '人' },
    ]),
  },
  {
    report_id: '10', report_name: '施工分析周报', report_intro: '质量、安全与投诉问题及其整改情况', report_group: '4',
    icon_url: 'icon-construction-management', url: '/pages/reportForms/ConstructionAnalysis/index', isFree: true,
    draw: (ledgers, world) => constructionAnalysis(world, ledgers),
  },
]

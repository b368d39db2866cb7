// The rows of the reports' lists, and which of their fields are shown.
import type { ReportRow } from '@/server/types'
import { pick } from '../projects/books.ts'
import { contractOf, fundsOf, totalsOf, type Ledger } from '../projects/figures.ts'

const PROJECTS_SHOWN = 6

/** Those of one department: the largest project would leave no room in a ranking for the others. */
export const civil = (ledgers: Ledger[]) => ledgers.filter(({ project }) => project.owner === '市政事业部')

export const titleOf = ({ project }: Ledger) => project.title

/** Those with the largest contracts. */
export function largest(ledgers: Ledger[]): Ledger[] {
  const total = (ledger: Ledger) => Number(contractOf(ledger).total)
  return ledgers
    .filter(total)
    .sort((a, b) => total(b) - total(a))
    .slice(0, PROJECTS_SHOWN)
}

export function recentDeals(ledgers: Ledger[]): ReportRow[] {
  return ledgers
    .flatMap((ledger) => pick(ledger.books, 'paid').map((entry) => ({ ...entry, project: titleOf(ledger) })))
    .sort((a, b) => b.date.localeCompare(a.date))
    .slice(0, 8)
    .map(({ partner, project, amount, date, side }) => ({
      name: partner,
      kind: side,
      about: [project, '已完成审批'],
      amount,
      date: { month: date.slice(5, 7), day: date.slice(8) },
    }))
}

export const DEAL = {
  mainTitleText: 'name',
  mainTitleTag: 'kind',
  subTitleText: 'about',
  subTitlePrice: 'amount',
  subTitlePriceUnit: 'unit',
  date: 'date',
}

export function fundRows(ledgers: Ledger[]) {
  return largest(ledgers).map((ledger) => {
    const { receipt, pay, balance } = totalsOf(fundsOf(ledger).actual)
    return { project: titleOf(ledger), receipt, pay, balance }
  })
}

export const FUND_COLUMNS = [
  { text: '项目', prop: 'project' },
  { text: '收款', prop: 'receipt' },
  { text: '付款', prop: 'pay' },
  { text: '结余', prop: 'balance', color: '#A85800' },
]

export function outputRows(ledgers: Ledger[]): ReportRow[] {
  return largest(ledgers).map((ledger) => {
    const { total, output, outputRate } = contractOf(ledger)
    const [, month = '', day = ''] = ledger.project.start.split('-')
    return { project: titleOf(ledger), total, output, rate: outputRate, date: { month, day } }
  })
}

export const OUTPUT_FIELDS = {
  mainTitleText: 'project',
  subTitleText: [
    { prop: 'total', text: '合同总金额', unit: 'rmb' },
    { prop: 'output', text: '完成产值', unit: 'rmb', color: '#0C7F46' },
    { prop: 'rate', text: '完成比例', unit: 'percent' },
  ],
  date: 'date',
}

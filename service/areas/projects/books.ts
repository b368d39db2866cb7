// A company's books: one entry for each record that has passed its flow and says something of a project's business.
// Every list, total, ratio and chart of the projects is computed from these entries, so none can contradict another.
import { decimalMath, toFixedCopy } from '../../../src/lib/decimal.ts'
import type { ListRow } from '@/server/types'
import type { World } from '../../world.ts'
import type { SavedRecord } from '../records/world.ts'
import { SIDES } from './forms.ts'

/** Whom a company pays: suppliers, teams of workers, sub-contractors. */
export type Side = (typeof SIDES)[number]

export type Deed =
  // Towards the client
  | 'contract'
  | 'visa'
  | 'output'
  | 'invoice'
  | 'received'
  // Towards partners
  | 'signed'
  | 'added'
  | 'done'
  | 'settled'
  | 'paid'
  // Without a contract
  | 'sporadic'
  | 'indirect'
  | 'plan'
  // On site
  | 'finding'
  | 'document'
  | 'start'
  | 'reward'
  | 'complaint'

export interface Entry {
  deed: Deed
  side?: Side
  partner: string
  amount: string
  /** YYYY-MM-DD. */
  date: string
  project_sn: unknown
  record: SavedRecord
}

interface Account {
  deed: Deed
  /** The `field_sign`s of its amount, its partner and its date. */
  amount?: string
  /** The table whose rows hold the amounts. */
  table?: string
  partner?: string
  date?: string
  /** Otherwise the record's type names it. */
  side?: Side
}

/** By the name of the application. */
const ACCOUNTS: Partial<Record<string, Account>> = {
  施工合同: { deed: 'contract', amount: 'hetongjine', date: 'qiandingriqi' },
  签证补充: { deed: 'visa', amount: 'shenqingjine' },
  产值上报: { deed: 'output', amount: 'querenchanzhi' },
  项目收入: { deed: 'received', amount: 'laikuanjine', partner: 'fukuangfang', date: 'laikuanriqi' },
  开票申请: { deed: 'invoice', amount: 'fapiaojine' },
  合同登记: { deed: 'signed', amount: 'hetongjine', partner: 'gongyingshang', side: '材料' },
  劳务分包合同: { deed: 'signed', amount: 'hetongjine', partner: 'duifang' },
  补充合同: { deed: 'added', amount: 'buchongjine', partner: 'duifang' },
  材料入库: { deed: 'done', amount: 'bencirukujine', partner: 'gongyingshang', side: '材料' },
  入库登记: {
    deed: 'done',
    table: 'rukumingxi',
    amount: 'rukujine',
    partner: 'gongyingshang',
    side: '材料',
  },
  劳务核量: { deed: 'done', amount: 'benciwanchengjine', partner: 'banzumingcheng', side: '劳务' },
  分包产值: { deed: 'done', amount: 'querenchanzhi', partner: 'fenbaoshang', side: '分包' },
  结算单: { deed: 'settled', amount: 'shendingjine', partner: 'duifang' },
  付款申请: { deed: 'paid', amount: 'jine', partner: 'shoukuanfang' },
  零星支出: { deed: 'sporadic', amount: 'jineheji' },
  间接费用: { deed: 'indirect', amount: 'jine', partner: 'shoukuanfang' },
  资金计划: { deed: 'plan', date: 'yuefen' },
  '质量&安全': { deed: 'finding' },
  工程资料: { deed: 'document' },
  开工报告: { deed: 'start' },
  奖罚记录: { deed: 'reward' },
  投诉登记: { deed: 'complaint' },
}

export const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** The newest first. */
export function booksOf(world: World, companyId: string): Entry[] {
  const accounts = new Map(
    world.applications
      .filter((held) => held.companyId === companyId)
      .map(({ ca_id, app_name }) => [ca_id, ACCOUNTS[app_name]]),
  )
  return world.records.flatMap((record) => {
    const account = record.status === 100 ? accounts.get(record.ca_id) : undefined
    if (!account) return []
    const { deed, amount = '', table, partner = '', date = 'faqirq' } = account
    const { main, tables } = record
    const side =
      account.side ?? SIDES.find((name) => textOf(main.leixing ?? main.fukuanleixing).includes(name))
    const amountIn = (row: ListRow) => ({ amount: textOf(row[amount]) })
    const { amount: total } = table ? { amount: sum((tables[table] ?? []).map(amountIn)) } : amountIn(main)
    const texts = { partner: textOf(main[partner]), amount: total, date: textOf(main[date]) }
    return { deed, side, ...texts, project_sn: main.project_sn, record }
  })
}

/** What sums, months and trends are made of. */
export type Dated = Pick<Entry, 'amount' | 'date'>

export function pick(books: Entry[], deeds: Deed | Deed[], side?: Side): Entry[] {
  return books.filter((entry) => [deeds].flat().includes(entry.deed) && (!side || entry.side === side))
}

export const sum = (entries: Pick<Entry, 'amount'>[]) =>
  toFixedCopy(decimalMath.sum(entries.map(({ amount }) => amount)))

export const minus = (a: string, b: string) => toFixedCopy(decimalMath.sub(a, b))

/** In percent of `whole`; 0 of nothing. */
export function rate(part: string, whole: string): number {
  return Number(whole) ? Number(toFixedCopy(decimalMath.div(decimalMath.mul(part, 100), whole))) : 0
}

/** The entries under each of their names, in the order in which these first occur. */
export function groupBy<Item>(items: readonly Item[], nameOf: (item: Item) => string): Map<string, Item[]> {
  const groups = new Map<string, Item[]>()
  for (const item of items) groups.set(nameOf(item), [...(groups.get(nameOf(item)) ?? []), item])
  return groups
}

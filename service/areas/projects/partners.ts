// Suppliers, teams and sub-contractors: their tabs, their totals, and the records behind each total.
import type {
  LaborOverview,
  MaterialOverview,
  PartnerAmountType,
  PartnerTotals,
  ProjectListRow,
  ProjectTabKey,
  SubOverview,
} from '@/server/types'
import { oneOf, paged, text, texts, type Answers, type Call } from '../../call.ts'
import { groupBy, minus, pick, rate, sum, textOf, type Deed, type Entry, type Side } from './books.ts'
import { ledgerOf, partnerContracts, type Ledger } from './figures.ts'
import { recordList, rowOf } from './lists.ts'
import { behindTabs } from './rights.ts'
import { TICKET_TYPES, ticketsOf } from './sources.ts'

/**
 * One row of this drives a whole tab: `key` decides the grant that is needed and the type of
 * invoices, `side` the entries taken from the books, and `name` is both the request field that
 * selects a partner and the property that carries the name in the totals.
 */
interface PartnerTab {
  key: ProjectTabKey & ('material' | 'labor' | 'sub')
  side: Side
  /** The first part of its paths. */
  root: string
  /** The key of a partner's name, and the type of what partners do. */
  name: 'supplier' | 'banzu' | 'fenbaoshang'
  /**
   * `done` is the value of `type` that asks for the records of finished work; `doneKey` is the
   * property under which the totals show their sum.
   */
  done: 'rk' | 'hl' | 'cz'
  doneKey: 'rukujine' | 'heliangjine' | 'output'
}

const PAGE_SIZE = 15

const TABS: PartnerTab[] = [
  { key: 'material', side: '材料', root: 'material', name: 'supplier', done: 'rk', doneKey: 'rukujine' },
  { key: 'labor', side: '劳务', root: 'labor', name: 'banzu', done: 'hl', doneKey: 'heliangjine' },
  { key: 'sub', side: '分包', root: 'labor_sub', name: 'fenbaoshang', done: 'cz', doneKey: 'output' },
]

/**
 * `hl`, `rk` and `cz` differ only in the cards they lead to: all three read the `done` entries of
 * the tab's own side. `sp` has no place here because invoices come from `ticketsOf` and not from
 * the books.
 */
const DEEDS: Record<Exclude<PartnerAmountType, 'sp'>, Deed[]> = {
  ht: ['signed', 'added'],
  hl: ['done'],
  rk: ['done'],
  cz: ['done'],
  js: ['settled'],
  yf: ['paid'],
}

/**
 * These texts explain to the reader how `weifujine` in `totalsOf` is reckoned, so a change to one
 * needs a change to the other.
 */
const OUTSTANDING = {
  材料: '未付金额 = 入库金额 - 已付金额',
  劳务: '未付金额 = 核量金额 - 已付金额',
  分包: '未付金额 = 产值确认金额 - 已付金额',
}

/**
 * Each contract number once, in the order of first appearance; records without a number add
 * nothing.
 */
const numbersOf = (entries: Entry[]) => [
  ...new Set(entries.map(({ record }) => textOf(record.main.hetongbianhao)).filter(Boolean)),
]

/**
 * Groups one side's entries by partner. Entries without a partner are left out, and so are
 * sporadic ones, so a partner with nothing but sporadic purchases gets no row in the totals and no
 * place in the chart.
 */
function partnersOf({ books }: Ledger, side: Side): Map<string, Entry[]> {
  const known = pick(books, ['signed', 'added', 'done', 'settled', 'paid'], side)
  return groupBy(
    known.filter(({ partner }) => partner !== ''),
    ({ partner }) => partner,
  )
}

/**
 * Gathers the figures under neutral names, which `INDEXES` then turns into the keys that each tab
 * expects. The single amounts cover the whole side, including entries that name no partner; the
 * chart covers only the partners from `partnersOf`.
 */
function overviewOf(ledger: Ledger, { key, side }: PartnerTab) {
  const { world, sn, books } = ledger
  const of = (deed: Deed | Deed[]) => sum(pick(books, deed, side))
  const partners = [...partnersOf(ledger, side)]
  const [total, paid] = [partnerContracts(ledger, side), of('paid')]
  return {
    signed: of('signed'),
    added: of('added'),
    sporadic: of('sporadic'),
    done: of('done'),
    invoiced: sum(ticketsOf(world, sn, TICKET_TYPES[key])),
    sums: { contract_money: total, pay_money: paid, pay_rate: rate(paid, total) },
    progress_trend: {
      title: '供应商合作情况分析图',
      xAxis: partners.map(([name]) => name),
      series: [
        { name: '合同金额', data: partners.map(([, entries]) => sum(pick(entries, ['signed', 'added']))) },
        { name: '已付金额', data: partners.map(([, entries]) => sum(pick(entries, 'paid'))) },
      ],
    },
    describe: { head: '按合作单位统计合同金额与已付金额。', outstandingAmount: OUTSTANDING[side] },
  }
}

function totalsOf(ledger: Ledger, { key, side, name, doneKey }: PartnerTab): PartnerTotals[] {
  return [...partnersOf(ledger, side)].map(([partner, entries]) => {
    // Asking for `hl` is right on all three tabs, as it stands for the `done` entries whatever the
    // side.
    const of = (type: keyof typeof DEEDS) => sum(pick(entries, DEEDS[type]))
    const hetongbianhao = numbersOf(entries)
    return {
      [name]: partner,
      hetongjine: of('ht'),
      [doneKey]: of('hl'),
      jiesuanjine: of('js'),
      fukuanjine: of('yf'),
      shoupiaojine: sum(ticketsUnder(ledger, key, hetongbianhao)),
      weifujine: minus(of('hl'), of('yf')),
      hetongbianhao,
    }
  })
}

/**
 * An invoice is tied to a partner only through its contract's number. One without a contract has
 * an empty `hetongid`, and as `numbersOf` drops empty numbers, it counts for no partner in the
 * totals.
 */
const ticketsUnder = ({ world, sn }: Ledger, key: PartnerTab['key'], numbers: string[]) =>
  ticketsOf(world, sn, TICKET_TYPES[key]).filter(({ hetongid }) => numbers.includes(hetongid))

/** The keys that a card of this type shows. */
function cardOf(type: PartnerAmountType, entry: Entry): ProjectListRow {
  const row = rowOf(entry)
  const [by, on] = [row.fqr, row.faqirq]
  const shown: Record<PartnerAmountType, object> = {
    ht: {
      hetongmingcheng: row.hetongmingcheng ?? row.buchonghetongmingcheng,
      hetongjine: entry.amount,
      dengjiren: by,
      dengjiriqi: on,
    },
    hl: { shenqingren: by, shenqingriqi: on },
    rk: {
      cangguanyuan: row.cangguanyuan ?? by,
      bencirukujine: entry.amount,
      rukuren: by,
      rukushijian: on,
    },
    js: { dengjiren: by, dengjiriqi: on },
    yf: { fukuanjine: entry.amount, shenqingren: by, shenqingriqi: on },
    cz: { shangbaoren: by, querenriqi: on },
    sp: {},
  }
  // The card's own keys come last so that they win over those of the record: on a `ht` card
  // `hetongjine` is the entry's amount, for a supplement as well as for a contract.
  return { ...row, ...shown[type] }
}

/**
 * Finds the records behind one amount of `totalsOf`, using the same groups and the same `DEEDS`,
 * so that the rows add up to the amount that was tapped.
 */
function recordsThrough(call: Call, tab: PartnerTab): ProjectListRow[] {
  const ledger = ledgerOf(call)
  const partner = text(call, tab.name)
  const type = oneOf(call, 'type', ['ht', tab.done, 'js', 'yf', 'sp'])
  // A missing list and an empty one differ for the books: without the field all the partner's
  // records are shown, with an empty list none.
  const numbers = call.fields.hetongbianhao === undefined ? undefined : texts(call, 'hetongbianhao')
  // Must be settled before `DEEDS` is read, which has no `sp`. The partner's name plays no part in
  // the choice here, so without contract numbers the list is empty.
  if (type === 'sp') return ticketsUnder(ledger, tab.key, numbers ?? [])
  const entries = partnersOf(ledger, tab.side).get(partner) ?? []
  return pick(entries, DEEDS[type])
    .map((entry) => cardOf(type, entry))
    .filter((row) => !numbers || numbers.includes(String(row.hetongbianhao)))
}

type Overview = ReturnType<typeof overviewOf>

/** What the tabs of suppliers and of teams have in common. */
const commonIndex = ({ signed, added, sporadic, done, invoiced, sums, ...rest }: Overview) => ({
  ...rest,
  supplement: added,
  sporadic,
  total_data: { ...sums, storage_money: done, money: invoiced },
})

/**
 * The same figure lands in different places: signed contracts are `material`, `labour` or
 * `total_data.old_contract_money`. The index for `sub` takes `sporadic` out and does not pass it
 * on.
 */
const INDEXES: Record<PartnerTab['key'], (view: Overview) => object> = {
  material: (view) => ({ ...commonIndex(view), material: view.signed }) satisfies MaterialOverview,
  labor: (view) => ({ ...commonIndex(view), labour: view.signed }) satisfies LaborOverview,
  sub: ({ signed, added, sporadic, done, invoiced, sums, ...rest }) =>
    ({
      ...rest,
      total_data: {
        ...sums,
        old_contract_money: signed,
        bc_contract_money: added,
        output: done,
        invoice: invoiced,
      },
    }) satisfies SubOverview,
}

function answersOf(tab: PartnerTab): Answers {
  const { key, side } = tab
  const answers = {
    index: (call: Call) => ({ data: INDEXES[key](overviewOf(ledgerOf(call), tab)) }),
    info: (call: Call) => ({ data: totalsOf(ledgerOf(call), tab) }),
    through: (call: Call) => ({ data: paged(call, recordsThrough(call, tab), PAGE_SIZE) }),
    lists: recordList('signed', side),
    supplementLists: recordList('added', side),
    sporadicLists: recordList('sporadic', side),
  }
  // The property names above become the ends of the paths: `info` with the root `labor_sub` gives
  // `GET /api/labor_sub/info`. Renaming a property therefore changes the address.
  const byPath = Object.entries(answers).map(([name, answer]) => [`GET /api/${tab.root}/${name}`, answer])
  return behindTabs([key], Object.fromEntries(byPath) as Answers)
}

export const partnerAnswers: Answers = Object.assign({}, ...TABS.map(answersOf)) as Answers

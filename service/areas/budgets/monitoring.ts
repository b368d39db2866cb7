// Budget monitoring: what each cost subject was to cost, what has been signed for it, and what has been paid.
import type { CostGroup, ListRow, MonitoredCost, MonitoredFigures, MonitoredProject } from '@/server/types'
import { decimalMath, moneyFormat } from '../../../src/lib/decimal.ts'
import { caller, ownMembership, paged, text, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { groupBy, pick, sum, textOf, type Entry, type Side } from '../projects/books.ts'
import { contractOf, fundsOf, ledgerOf, ledgersOf, PAID, totalsOf, type Ledger } from '../projects/figures.ts'
import { budgetOf } from '../projects/sources.ts'
import { approvedChange } from './approvedChange.ts'

/** Whom a subject pays, by a word in their names. */
const SUBJECTS = { 钢筋班: '钢筋', 木工班: '木工', 钢: '钢材', 混凝土: '商品混凝土' }
const TOLERANCE = { contract_money: '5', pay_money: '5' }

const subjectOf = ({ partner }: Entry) =>
  Object.entries(SUBJECTS).find(([word]) => partner.includes(word))?.[1] ?? (partner || '其他')

/** Every subject that has been budgeted, signed or paid for. Indirect costs, which have no side, count as the first. */
function costsOf({ books }: Ledger, side: Side | undefined, budget: ListRow[] = []): MonitoredCost[] {
  const own = books.filter((entry) => entry.side === side)
  const nameOf = side ? subjectOf : () => textOf(budget[0]?.kemu) || '其他'
  const signed = groupBy(pick(own, ['signed', 'added']), nameOf)
  const paid = groupBy(pick(own, PAID), nameOf)
  const planned = new Map(budget.map((row) => [textOf(row.kemu), row]))
  return [...new Set([...planned.keys(), ...signed.keys(), ...paid.keys()])].map((kemu) => ({
    kemu,
    xiaoji: textOf(planned.get(kemu)?.xiaoji),
    zhanhetongbili: textOf(planned.get(kemu)?.zhanhetongbili),
    contract_money: sum(signed.get(kemu) ?? []),
    pay_money: sum(paid.get(kemu) ?? []),
  }))
}

function figuresOf(ledger: Ledger): MonitoredFigures {
  const { world, sn, project, books } = ledger
  const contract = contractOf(ledger)
  const funds = totalsOf(fundsOf(ledger).actual)
  const tables = approvedChange(world, sn)?.tables ?? {}
  const describe = {
    budget_rate: '占建设单位总合同金额的比例。',
    contract_money: '与合作单位签订的合同金额之和。',
    contract_rate: '合同金额 ÷ 预算金额。',
    diff_money: '合同金额（间接费为预算金额）减去已付金额。',
    pay_money: '已审批通过的付款与零星支出之和。',
    pay_rate: '已付金额 ÷ 合同金额（间接费为预算金额）。',
  }
  const all = <Value>(value: Value): Record<CostGroup, Value> => ({
    sub: value,
    labor: value,
    material: value,
    other: value,
  })
  return {
    common: {
      xiangmumingcheng: project.title,
      hetongmingcheng: textOf(pick(books, 'contract')[0]?.record.main.hetongmingcheng),
      xiangmuguishu: project.owner,
      hetongzongjine: contract.total,
      yuanhetongjine: contract.first,
      buchonghetongjine: '0.00',
      qianzhengjine: contract.visa,
      yusuanjine: budgetOf(world, sn)?.yusuanjine,
      jishuifangshi: '一般计税',
      shuilv: '9',
      leijishoukuanjine: funds.receipt,
      leijiyifujine: funds.pay,
      xiangmukeyongyue: funds.balance,
    },
    descript: all(describe),
    config: all(TOLERANCE),
    sub: costsOf(ledger, '分包'),
    labor: costsOf(ledger, '劳务', tables.child_ysbg_laowu),
    material: costsOf(ledger, '材料', tables.child_ysbg_cailiao),
    other: costsOf(ledger, undefined, tables.child_ysbg_qita),
  }
}

/** Budgets for a project by what has been signed: one subject within it, one a little and one far beyond it. */
export function tightBudget(world: World, companyId: string, place: number) {
  const ledger = ledgersOf(world, companyId)[place]
  if (!ledger) return {}
  const signedFor = (subject: string) =>
    sum(pick(ledger.books, 'signed').filter((entry) => subjectOf(entry) === subject))
  const part = (subject: string, share: number) => decimalMath.mul(signedFor(subject), share, 0)
  return {
    laowu: { 钢筋: part('钢筋', 0.8) },
    cailiao: { 钢材: part('钢材', 0.97), 商品混凝土: 50_000 },
    qita: { 管理费: 4_000 },
  }
}

export const monitoringAnswers: Answers = {
  'POST /application/budget/list'(call) {
    const { companyId } = caller(call)
    const keyword = call.fields.search === undefined ? '' : text(call, 'search')
    const rows = ledgersOf(call.world, companyId)
      .map((ledger): MonitoredProject => ({
        xiangmumingcheng: ledger.project.title,
        hetongmingcheng: textOf(pick(ledger.books, 'contract')[0]?.record.main.hetongmingcheng),
        project_sn: ledger.sn,
        hetongjine: moneyFormat(contractOf(ledger).total),
        jishuifangshi: '一般计税',
        yusuanjine: moneyFormat(budgetOf(call.world, ledger.sn)?.yusuanjine),
      }))
      .filter(({ xiangmumingcheng, hetongmingcheng, project_sn }) =>
        [xiangmumingcheng, hetongmingcheng, project_sn].some((words) => words.includes(keyword)),
      )
    return { data: paged(call, rows, 10) }
  },

  'POST /application/budget/info'(call: Call) {
    ownMembership(call, 'company_id')
    return { data: figuresOf(ledgerOf(call)) }
  },
}

// What a project's business comes to. Each figure is computed here once, whichever page shows it.
import { signedInUser, type Call } from '../../call.ts'
import { dayIn, type World } from '../../world.ts'
import { completionRatios } from '../construction/figures.ts'
import { findConstruction } from '../construction/world.ts'
import {
  booksOf,
  groupBy,
  minus,
  pick,
  rate,
  sum,
  textOf,
  type Dated,
  type Deed,
  type Entry,
  type Side,
} from './books.ts'
import { budgetOf } from './sources.ts'
import { projectOf, type Project } from './world.ts'

/** A project with its entries. */
export interface Ledger {
  world: World
  project: Project
  sn: string
  books: Entry[]
}

/** Those of all projects of a company, in their order. */
export function ledgersOf(world: World, companyId: string): Ledger[] {
  const books = groupBy(booksOf(world, companyId), ({ project_sn }) => String(project_sn))
  return world.projects
    .filter((held) => held.companyId === companyId)
    .map((project) => ({ world, project, sn: project.sn, books: books.get(project.sn) ?? [] }))
}

/** That of the project which the call names. */
export function ledgerOf(call: Call): Ledger {
  const project = projectOf(call)
  const books = booksOf(call.world, signedInUser(call).currentCompanyId).filter(
    ({ project_sn }) => project_sn === project.sn,
  )
  return { world: call.world, project, sn: project.sn, books }
}

/** Under one of its own fields, an entry may hold another amount. */
const amountsAt = (entries: Entry[], ...signs: string[]): Dated[] =>
  entries.flatMap(({ date, record }) => signs.map((sign) => ({ date, amount: textOf(record.main[sign]) })))

export const COST_SIGNS = ['cailiaokuan', 'laowukuan', 'fenbaofei', 'jianjiefei']

export const signedOn = ({ books }: Ledger) =>
  pick(books, 'contract')
    .map(({ date }) => date)
    .sort()[0] ?? ''

/** What the client pays for. */
export function contractOf({ books }: Ledger) {
  const [first, total] = [sum(pick(books, 'contract')), sum(pick(books, ['contract', 'visa']))]
  const output = sum(pick(books, 'output'))
  return { first, visa: minus(total, first), total, output, outputRate: rate(output, total) }
}

/** What the contracts with partners come to, of one side or of all. */
export const partnerContracts = ({ books }: Ledger, side?: Side) =>
  sum(pick(books, ['signed', 'added'], side))

export const costsOf = ({ books }: Ledger, side?: Side) =>
  pick(books, side ? ['done', 'sporadic'] : ['done', 'sporadic', 'indirect'], side)

export function profitOf(ledger: Ledger) {
  const { total } = contractOf(ledger)
  const budget = budgetOf(ledger.world, ledger.sn)
  const budgetCost = budget?.yusuanjine ?? '0.00'
  return {
    budgetCost,
    budgetRate: budget ? rate(minus(total, budgetCost), total) : 0,
    red: Number(budget?.chengbenkongzhihongxian ?? 0),
    dynamicRate: rate(minus(total, partnerContracts(ledger)), total),
  }
}

/** What money goes out with. An indirect cost is paid by a payment, as any other. */
export const PAID: Deed[] = ['paid', 'sporadic']

/** Money that has moved, and money that was to move. */
export function fundsOf({ books }: Ledger) {
  const plans = pick(books, 'plan')
  return {
    actual: {
      receipt: pick(books, 'received') as Dated[],
      pay: pick(books, PAID) as Dated[],
    },
    plan: { receipt: amountsAt(plans, 'benyueyingshoukuan'), pay: amountsAt(plans, ...COST_SIGNS) },
  }
}

export function totalsOf({ receipt, pay }: { receipt: Dated[]; pay: Dated[] }) {
  const [came, went] = [sum(receipt), sum(pay)]
  return { receipt: came, pay: went, balance: minus(came, went) }
}

/** How far the works on site have come, in percent. */
export const progressOf = ({ world, sn }: Ledger) =>
  completionRatios(findConstruction(world, sn), dayIn(world, 0).slice(0, 7))

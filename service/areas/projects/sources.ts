// What is known of a project beside its books: invoices, the budget, and who works there.
import type { InvoiceKind, InvoiceSign, ProjectListRow } from '@/server/types'
import { INVOICE_KINDS } from '../../../src/features/invoices/invoice/invoiceKinds.ts'
import { toFixedCopy, type Amount } from '../../../src/lib/decimal.ts'
import type { World } from '../../world.ts'
import { approvedChange } from '../budgets/approvedChange.ts'
import { invoicesOf } from '../invoices/invoices.ts'
import type { Dated } from './books.ts'

/** With the number of its contract, if it has one. */
interface Ticket extends ProjectListRow, Dated {
  hetongid: string
  kaipiaoriqi: string
}

export interface Budget {
  project_sn: string
  yusuanjine: string
  chengbenkongzhihongxian: string
}

declare module '../../world.ts' {
  interface World {
    budgets: Budget[]
  }
}

export const TICKET_TYPES = { material: 'cl', labor: 'lw', sub: 'fb', other: 'qt' } satisfies Record<
  InvoiceSign,
  InvoiceKind
>

/** As its kind's lists show them, the newest first. */
export const ticketsOf = (world: World, sn: string, type?: InvoiceKind): Ticket[] =>
  invoicesOf(world)
    .filter(({ kind, record }) => record.main.project_sn === sn && (!type || kind === type))
    .map(({ kind, record: { id, ca_id, main } }) => ({
      ...main,
      id,
      ca_id,
      hetongid: String(main[`${INVOICE_KINDS[kind].contract?.id ?? ''}id`] ?? ''),
      kaipiaoriqi: String(main.kaipiaoriqi),
      amount: String(main.jine),
      date: String(main.kaipiaoriqi),
    }))
    .sort((a, b) => b.date.localeCompare(a.date))

/** The last approved change, or else what the project began with. */
export function budgetOf(world: World, sn: string): Budget | undefined {
  const { yusuanjine, chengbenkongzhihongxian } = approvedChange(world, sn)?.main ?? {}
  if (yusuanjine === undefined) return world.budgets.find(({ project_sn }) => project_sn === sn)
  return {
    project_sn: sn,
    yusuanjine: toFixedCopy(yusuanjine as Amount),
    chengbenkongzhihongxian: toFixedCopy(chengbenkongzhihongxian as Amount),
  }
}

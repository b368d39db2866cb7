// A project's invoices: those issued to its client, and those received for it.
import type { InvoiceOverview, InvoiceRows, InvoiceSign, ProjectListRow } from '@/server/types'
import { SECOND } from '../../../src/lib/time.ts'
import { paged, type Answers, type Call } from '../../call.ts'
import { pick, sum } from './books.ts'
import { ledgerOf } from './figures.ts'
import { rowOf, searchRows } from './lists.ts'
import { behindTabs } from './rights.ts'
import { TICKET_TYPES, ticketsOf } from './sources.ts'

const PAGE_SIZE = 15
const SIGNS = Object.keys(TICKET_TYPES) as InvoiceSign[]

const taxOf = (rows: object[]) =>
  sum(rows.map((row) => ({ amount: String((row as Record<string, unknown>).shuie) })))

function overviewOf(call: Call): InvoiceOverview {
  const { world, sn, books } = ledgerOf(call)
  const [issued, received] = [pick(books, 'invoice'), ticketsOf(world, sn)]
  const detail = SIGNS.map((sign) => {
    const tickets = ticketsOf(world, sn, TICKET_TYPES[sign])
    return [sign, { money: sum(tickets), tax: taxOf(tickets), num: tickets.length }] as const
  })
  const output = {
    money: sum(issued),
    tax: taxOf(issued.map(({ record }) => record.main)),
    num: issued.length,
  }
  const income = { money: sum(received), tax: taxOf(received), detail: Object.fromEntries(detail) }
  const series = [
    { name: '销项发票', value: output.money },
    { name: '进项发票', value: income.money },
  ]
  return { pie: [{ series }], list: { income, output } }
}

function onePage(call: Call, rows: ProjectListRow[]): { data: InvoiceRows } {
  const { list, last_page } = paged(call, searchRows(call, rows), PAGE_SIZE)
  return { data: { data: list, last_page: String(last_page) } }
}

const received = (sign: InvoiceSign) => (call: Call) => {
  const { world, sn } = ledgerOf(call)
  const rows = ticketsOf(world, sn, TICKET_TYPES[sign]).map((ticket) => ({
    ...ticket,
    kaipiaoriqi: Date.parse(`${ticket.kaipiaoriqi}T00:00`) / SECOND,
  }))
  return onePage(call, rows)
}

export const invoiceAnswers: Answers = behindTabs(['invoice'], {
  'GET /api/invoice/index': (call) => ({ data: overviewOf(call) }),
  'GET /api/invoice/output'(call) {
    const rows = pick(ledgerOf(call).books, 'invoice').map((entry) => {
      const row = rowOf(entry)
      return { ...row, shenqingren: row.fqr, shenqingriqi: row.faqirq }
    })
    return onePage(call, rows)
  },
  ...Object.fromEntries(SIGNS.map((sign) => [`GET /api/invoice/${sign}`, received(sign)])),
})

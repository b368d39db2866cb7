// A company's invoices are records without a flow, each in the application of its kind.
import type { InvoiceKind, InvoiceValues } from '@/server/types'
import { dayInWords } from '../../../src/features/invoices/invoice/days.ts'
import { invoiceFields } from '../../../src/features/invoices/invoice/invoiceFields.ts'
import { INVOICE_KINDS } from '../../../src/features/invoices/invoice/invoiceKinds.ts'
import { taxSplit } from '../../../src/features/invoices/invoice/taxSplit.ts'
import { nextId, type World } from '../../world.ts'
import type { ServedForm } from '../applications/forms/fields.ts'
import { STATUS } from '../records/runFlow.ts'
import type { SavedRecord } from '../records/world.ts'

/** The company, as its invoices name it. */
export const BUYER = { goumaifangmc: '青岭建设集团有限公司', goumaifangshuihao: '91330110143053618K' }

export const KINDS = Object.keys(INVOICE_KINDS) as InvoiceKind[]

export interface Invoice {
  kind: InvoiceKind
  record: SavedRecord & { main: InvoiceValues }
}

/** What its edit log needs. */
export const invoiceForm = (kind: InvoiceKind): ServedForm => ({
  app_type: 1,
  table_field: invoiceFields(kind),
  head: {},
  searchedBy: [],
  flow: [],
})

/** The newest first. */
export function invoicesOf(world: World, companyId?: string): Invoice[] {
  const kinds = new Map(
    world.applications
      .filter((held) => companyId === undefined || held.companyId === companyId)
      .map(({ ca_id, app_name }) => [
        ca_id,
        KINDS.find((kind) => INVOICE_KINDS[kind].titleText === app_name),
      ]),
  )
  return world.records.flatMap((record) => {
    const kind = kinds.get(record.ca_id)
    return kind ? { kind, record: record as Invoice['record'] } : []
  })
}

export function newInvoice<Main extends SavedRecord['main']>(
  world: World,
  { ca_id, userId, createdAt = world.now() }: Pick<SavedRecord, 'ca_id' | 'userId'> & { createdAt?: number },
  main: Main,
): SavedRecord & { main: Main } {
  const empty = { status: STATUS.passed, tables: {}, editLogs: [], flow: [], log: [] }
  return { ...empty, id: nextId(world), ca_id, userId, createdAt, main }
}

/** What a pool shows of an invoice. */
export function pooledValues(invoice: InvoiceValues) {
  const read = (key: string) => String(invoice[key] ?? '')
  return {
    number: read('fapaiohaoma'),
    ticket_date_format: dayInWords(read('kaipiaoriqi')),
    total: read('jine'),
    code: read('fapiaodaima'),
    shuilv: read('shuilv'),
    pretax_amount: read('shuiqianjine'),
    tax: read('shuie'),
    buyer: read('goumaifangmc'),
    buyer_tax_id: read('goumaifangshuihao'),
    seller: read('xiaoshoufangmc'),
    seller_tax_id: read('xiaoshoufangshuihao'),
  }
}

/** The entries of the pools that were booked as these, deleted ones too. */
export function pooledAs({ records, recycled }: World, booked: Pick<SavedRecord, 'id'>[]): SavedRecord[] {
  const all = [...records, ...recycled.map(({ record }) => record)]
  return all.filter(({ main }) => booked.some(({ id }) => id === main.classify_id))
}

interface Delivery {
  project: { sn: string; title: string }
  contract?: { name: string; number: string }
  seller: string
  amount: string
  day: string
  /** Who has registered it. */
  by: { id: string; username: string }
}

/** The values of an invoice at 13 percent. */
export function invoiceValues(
  world: World,
  kind: InvoiceKind,
  { project, contract, seller, amount, day, by }: Delivery,
): InvoiceValues {
  const { net = '', tax = '' } = taxSplit(amount, '13') ?? {}
  const field = INVOICE_KINDS[kind].contract?.id
  return {
    project_sn: project.sn,
    xiangmumc: project.title,
    fzr: by.username,
    fzrid: by.id,
    ...(field && contract && { [field]: contract.name, [`${field}id`]: contract.number }),
    fapaiohaoma: nextId(world).padStart(8, '03'),
    kaipiaoriqi: day,
    jine: amount,
    fapiaodaima: '033002100104',
    shuilv: '13',
    shuiqianjine: net,
    shuie: tax,
    ...BUYER,
    xiaoshoufangmc: seller,
    xiaoshoufangshuihao: '91330110MA27XY8810',
  }
}

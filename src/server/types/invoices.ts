// Invoices that a company has received. Amounts are in yuan, as decimal texts.
import type { RecordSave, RecordValues, RecordView } from './forms'

/** Invoices of material, of labour, of sub-contracts, and all others. */
export type InvoiceKind = 'cl' | 'lw' | 'fb' | 'qt'

/** What a register shows in one line. */
export interface AmountGroup {
  title: string
  num: number | string
  total_money: number | string
}

/** Only the criteria in use. A date is a range of two days, of which one may be empty, or the title of a group. */
interface InvoiceFilter {
  project_name?: string
  hetong?: string
  seller?: string
  kaipiaoriqi?: string | string[]
  create_time?: string | string[]
}

export interface InvoiceGroupsQuery extends InvoiceFilter {
  type: InvoiceKind
  /** 1 by seller, 2 by the month on the invoice, 3 by the day on which the invoice was registered. */
  group_type: 1 | 2 | 3
  page: number
}

export interface InvoiceGroups {
  list?: AmountGroup[]
  /** A shorter page is the last. */
  page_size: number | string
}

export interface InvoicesQuery extends InvoiceGroupsQuery {
  /** The title of the group. */
  title: string
  page_size: number
}

/** Its dates are times in seconds. */
interface ListedInvoice {
  id: string
  xiaoshoufangmc: string
  kaipiaoriqi: number | string
  create_time: number | string
  jine: number | string
}

export interface ListedInvoices {
  list: ListedInvoice[]
  last_page: number | string
}

/** By the `id`s of the form's fields. */
export type InvoiceValues = Partial<Record<string, string | number | null>>

export interface InvoiceRecord extends InvoiceValues {
  id: string
  /** The picture, or a PDF. */
  file_url?: string
}

/** What the server has read in a picture, as far as it could. */
export interface RecognisedInvoice extends InvoiceValues {
  url: string
  sha1: string
}

export interface InvoiceSave extends InvoiceValues {
  ca_id: string
  /** Absent for a new invoice. */
  id?: string
  /** The address of the picture that was read, also sent as `ticket_path`. `sha1` is the picture's hash. */
  url?: string
  ticket_path?: string
  sha1?: string
}

/** A pool holds photographed invoices: "1" the user's own, "2" those of the company's projects. */
export type PoolType = '1' | '2'

/** What the pages of a pool ask for. The user's own pool filters by `status`, that of the projects by `is_classify`. */
export interface PoolFilter {
  pool_type: PoolType
  /** Whether the user was paid back: "-1" all invoices, "1" not yet, "2" in progress, "3" paid. */
  status?: '-1' | '1' | '2' | '3'
  is_classify?: '0' | '1'
  /** -1 no groups. In the user's own pool: 1 by group, 2 by time. In that of the projects: 1 by kind, 2 by project. */
  group_type: -1 | 1 | 2
  keyword: string
}

export interface PoolGroup {
  /** In the pool of the projects, the name of a project or an `InvoiceKind`. */
  name: string
  num: number
  total: string
}

export interface PoolEntry {
  id: string
  number: string
  /** In words: 2021年04月05日. */
  ticket_date_format: string
  total: string
  code: string
  shuilv: string
  pretax_amount: string
  tax: string
  buyer: string
  buyer_tax_id: string
  seller: string
  seller_tax_id: string
  ticket_url: string
  /** An `InvoiceKind`, or a kind that this app does not know. Empty until the invoice is classified. */
  classify_type: string
  /** These two lead to the record of a classified invoice. */
  classify_ca_id: string
  classify_id: string
}

export interface PoolPage {
  list: PoolEntry[]
  total: number
  page: number
  last_page: number
}

export interface PoolEdit extends Partial<PoolEntry> {
  id: string
  /** In words. */
  ticket_date: string
}

/** On which project, kind and contract invoices are booked. */
export interface Classification {
  ids: string[]
  username: string
  classify_type: InvoiceKind
  classify_ca_id?: string
  project_sn: string
  project_name: string
  /** Empty for other invoices. */
  ht_sn: string
  ht_name: string
}

/** The criteria in use for incomes. */
interface IncomeFilter {
  project_name?: string
  fukuangfang?: string
  /** The labels of types. */
  gongchengkuanleixing?: string[]
}

export interface IncomeGroupsQuery extends IncomeFilter {
  /** 1 by month, 2 by type, 3 by payer. */
  group_type: 1 | 2 | 3
  laikuanriqi?: string[]
}

export interface IncomesQuery extends IncomeFilter {
  group_type: 1 | 2 | 3
  title: string
  page: number
  page_size: number
  /** The days of `laikuanriqi`, which have another name here. */
  kaipiaoriqi?: string | string[]
}

/** Its dates are times in seconds. */
export interface ListedIncome {
  id: string
  ca_id: string
  fukuangfang: string
  laikuanriqi: number | string
  create_time: number | string
  laikuanjine: number | string
}

export interface IncomeView extends Pick<RecordView, 'flow' | 'log'> {
  data: RecordValues & { image_url?: string }
}

export interface IncomeSave extends Pick<RecordSave, 'flow'> {
  [id: string]: unknown
  /** Empty for a new income. */
  id: string
  ca_id: string
  image_url: string
}

// Invoices that a company has received. Amounts are in yuan, as decimal texts.

/** Of material, labour and sub-contracts, and all others. */
export type InvoiceKind = 'cl' | 'lw' | 'fb' | 'qt'

/** What a register shows in one line. */
export interface AmountGroup {
  title: string
  num: number | string
  total_money: string
}

/** The criteria in use. A range of days has both ends, of which one may be empty; a group's title may stand for it. */
export interface InvoiceFilter {
  project_name?: string
  hetong?: string
  seller?: string
  kaipiaoriqi?: string | string[]
  create_time?: string | string[]
}

export interface InvoiceGroupsQuery extends InvoiceFilter {
  type: InvoiceKind
  /** By seller, by the month on the invoice, or by the day on which it was registered. */
  group_type: 1 | 2 | 3
  page: number
}

export interface InvoiceGroups {
  list: AmountGroup[]
  /** A shorter page is the last. */
  page_size: number | string
}

export interface InvoicesQuery extends InvoiceGroupsQuery {
  /** The group's. */
  title: string
  page_size: number
}

/** Its dates are times in seconds. */
export interface ListedInvoice {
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
  /** None for a new one. */
  id?: string
  /** Of the picture that was read: its address, twice, and its hash. */
  url?: string
  ticket_path?: string
  sha1?: string
}

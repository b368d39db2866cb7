import type { CusFormExplain } from '@/engines/applications'
import type { RecordQuery } from '@/engines/records'
import type { ApplicationEntry, ListSearch, RecognisedInvoice } from '@/server'
import type { Page } from '@/shell'

interface RegisterQuery {
  pageData?: Pick<ApplicationEntry, 'app_id'>
  ca_id: string
  /** Shows a sample only. */
  type?: 'look'
}

export interface GroupQuery {
  ca_id: string
  app_id?: string
  /** Of the group. */
  title: string
  group_type: 1 | 2 | 3
  /** What the register was searched for. */
  search?: ListSearch
}

interface InvoiceQuery {
  ca_id: string
  app_id?: string
  /** None for a new invoice. */
  id?: string
  /** The saved invoice is changed. */
  edit?: '1'
  /** What a photo says of a new one. */
  discernData?: RecognisedInvoice
  /** "yes": it is opened from a project, and cannot be changed. */
  isproject?: string
}

type RegisterPage = Page<RegisterQuery, undefined, CusFormExplain>
type GroupPage = Page<GroupQuery, undefined, CusFormExplain>
type InvoicePage = Page<InvoiceQuery, undefined, CusFormExplain>

declare module '@/shell' {
  interface PageTable {
    'pages/custom/materialinvoice': RegisterPage
    'pages/custom/laborinvoice': RegisterPage
    'pages/custom/subinvoice': RegisterPage
    'pages/custom/otherinvoice': RegisterPage
    'pages/custom/materialinvoiceList': GroupPage
    'pages/custom/laborinvoiceList': GroupPage
    'pages/custom/subinvoiceList': GroupPage
    'pages/custom/otherinvoiceList': GroupPage
    'pages/custom/materialinvoiceFill': InvoicePage
    'pages/custom/laborinvoiceFill': InvoicePage
    'pages/custom/subinvoiceFill': InvoicePage
    'pages/custom/otherinvoiceFill': InvoicePage
    'pages/custom/projectincomeFill': Page<RecordQuery>
  }
}

import type { ApplicationQuery, CusFormExplain } from '@/engines/applications'
import type { FormField, InvoiceValues, ListSearch, PoolFilter, RecognisedInvoice } from '@/server'
import type { Page } from '@/shell'

interface RegisterQuery extends Partial<ApplicationQuery> {
  ca_id: string
  /** Shows a sample only. */
  type?: 'look'
}

export interface GroupQuery {
  ca_id: string
  app_id?: string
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
  /** What the server has read in the photo of a new invoice. */
  discernData?: RecognisedInvoice
  /** "yes": the invoice is opened from a project, and cannot be changed. */
  isproject?: string
}

interface PoolQuery extends Partial<ApplicationQuery> {
  ca_id: string
}

interface PoolGroupQuery extends PoolFilter {
  name: string
  titleText: string
  ca_id: string
  app_id?: string
}

interface PoolInvoiceQuery {
  id: string
  ca_id: string
  app_id?: string
  /** 1: the invoice has been booked, and can no longer be deleted. */
  is_classify?: 0 | 1
  isEdit?: true
  /** Its entry in the recycle bin. */
  recycleId?: string
}

interface IncomeQuery {
  ca_id: string
  app_id?: string
  /** None for a new income. */
  id?: string
  /** The saved income is changed. */
  edit?: '1'
  /** What the server has read in the photo of a new income's receipt. The photo is at `url`. */
  discernData?: InvoiceValues
  url?: string
  /** The income can only be looked at. */
  type?: 'look'
  /** Its entry in the recycle bin. */
  recycleId?: string
}

type RegisterPage = Page<RegisterQuery, undefined, CusFormExplain>
type GroupPage = Page<GroupQuery, undefined, CusFormExplain>
/** What has been saved. */
type Saved = readonly FormField[]
type InvoicePage = Page<InvoiceQuery, Saved, CusFormExplain>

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
    'pages/custom/invoicePool/personal': Page<PoolQuery, undefined, CusFormExplain>
    'pages/custom/invoicePool/project': Page<PoolQuery, undefined, CusFormExplain>
    'pages/custom/invoicePool/invoiceList': Page<PoolGroupQuery>
    'pages/custom/invoicePool/invoiceInfo': Page<PoolInvoiceQuery, Saved>
    'pages/custom/projectincome': RegisterPage
    'pages/custom/projectincomeList': GroupPage
    'pages/custom/projectincomeFill': Page<IncomeQuery, Saved, CusFormExplain>
  }
}

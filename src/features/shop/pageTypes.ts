import type { ServiceInvoiceTitle, ServiceSolution } from '@/server'
import type { Page } from '@/shell'

interface BillQuery {
  /** The order's id. */
  id: string
  /** The numbers of the orders that the invoice covers. */
  order_ids: string[]
  /** What the bar with the button shows. */
  totalsData: { label: string; text: string; value: number; unit: string; btnText: string }
}

/** What an activity's own page is told about the member. */
interface ActivityQuery {
  title: string
  id: string
  phone: string
  user_id: string
}

declare module '@/shell' {
  interface PageTable {
    'pages/mine/kwRich': Page<Record<string, never>, undefined, ServiceSolution>
    'pages/mine/invoicePay': Page<{ id: string }>
    'pages/mine/invoiceRecordBill': Page<BillQuery, 'requested'>
    /** A message names the invoice by `searchId`. */
    'pages/mine/invoiceDetail': Page<{ id?: string; searchId?: string }>
    /** With `isSelect`, a tap answers with the title. */
    'pages/mine/invInfo': Page<{ isSelect?: boolean }, ServiceInvoiceTitle>
    'pages/mine/invInfoAdd': Page<{ id?: string }, 'changed'>
    /** The message is the address of the activity's own page. A link must not be able to set this address. */
    'pages/mine/activeList/activeInfo': Page<ActivityQuery, undefined, string>
  }
}

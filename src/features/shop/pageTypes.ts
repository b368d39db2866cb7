import type { ServiceInvoiceTitle, ServiceOrder, ServiceSolution } from '@/server'
import type { Page } from '@/shell'

interface BillQuery {
  /** Of the order. */
  id: string
  /** The numbers of the orders that the invoice covers. */
  order_ids: string[]
  /** For the bar with the button. */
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
    /** The message spares the first question. After a reload, the order is shown as the server has it. */
    'pages/mine/invoicePay': Page<{ id: string }, undefined, ServiceOrder>
    'pages/mine/invoiceRecordBill': Page<BillQuery, 'requested'>
    /** A message names the invoice by `searchId`. */
    'pages/mine/invoiceDetail': Page<{ id?: string; searchId?: string }>
    /** With `isSelect`, a tap answers with the title. */
    'pages/mine/invInfo': Page<{ isSelect?: boolean }, ServiceInvoiceTitle>
    'pages/mine/invInfoAdd': Page<{ id?: string }, 'changed'>
    /** The message is the page's address, which no link may set. */
    'pages/mine/activeList/activeInfo': Page<ActivityQuery, undefined, string>
  }
}

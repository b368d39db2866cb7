import { textOf } from '@/lib'
import { invoiceRequests, operatePlanPoolApi, type Classification } from '@/server'
import { inBackground } from '@/shell'
import { INVOICE_KINDS } from '../invoice/invoiceKinds'

/** Whether an invoice of the projects' pool has been booked as asked. A colleague may have booked it differently. */
export async function isBooked(
  id: string,
  { classify_type: type, project_sn, ht_sn }: Classification,
): Promise<boolean> {
  const { data: entry } = await operatePlanPoolApi.getTicketPoolDetailData({ id })
  if (entry.classify_type !== type) return false
  const fetchInvoice = () => invoiceRequests.fetchInvoice({ id: entry.classify_id, type })
  const { data: invoice } = await inBackground(fetchInvoice)
  const { contract } = INVOICE_KINDS[type]
  const isUnderContract = !contract || textOf(invoice[`${contract.id}id`]) === ht_sn
  return textOf(invoice.project_sn) === project_sn && isUnderContract
}

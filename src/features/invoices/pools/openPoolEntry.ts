import type { PoolEntry } from '@/server'
import { push } from '@/shell'
import { INVOICE_KINDS } from '../invoice/invoiceKinds'

/** An invoice that has been booked belongs to the application of its kind, and opens there. */
export function openPoolEntry(
  { id, classify_type, classify_ca_id, classify_id }: PoolEntry,
  pool: { ca_id: string; app_id?: string; is_classify?: 0 | 1 },
): void {
  if (classify_type && classify_ca_id)
    push(INVOICE_KINDS[classify_type].fillPage, {
      ca_id: classify_ca_id,
      id: classify_id,
      app_id: pool.app_id,
    })
  else push('pages/custom/invoicePool/invoiceInfo', { id, ...pool })
}

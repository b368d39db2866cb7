import type { PoolEntry } from '@/server'
import { push } from '@/shell'
import { kindOf } from '../invoice/invoiceKinds'

/** An invoice that has been booked belongs to the application of its kind, and opens there. */
export function openPoolEntry(
  { id, classify_type, classify_ca_id, classify_id }: PoolEntry,
  { ca_id, app_id }: { ca_id: string; app_id?: string },
): void {
  const kind = kindOf(classify_type)
  if (kind && classify_ca_id) push(kind.fillPage, { ca_id: classify_ca_id, id: classify_id, app_id })
  else push('pages/custom/invoicePool/invoiceInfo', { id, ca_id, app_id, is_classify: classify_type ? 1 : 0 })
}

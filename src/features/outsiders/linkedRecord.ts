import { textOf } from '@/lib'
import type { Complaint, OutsideKey, SupplyOrder } from '@/server'
import type { LinkedKey } from './pageTypes'

/** The record that a link names, if it names one. */
export function linkedRecord({ id, ca_id }: LinkedKey): OutsideKey | undefined {
  const key = { id: textOf(id), ca_id: textOf(ca_id) }
  return key.id && key.ca_id ? key : undefined
}

export const isVoided = ({ status }: Complaint | SupplyOrder) => textOf(status) === '10'

import type { OutsideKey } from '@/server'
import type { LinkedKey } from './pageTypes'

const idIn = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

/** The record that a link names, if it names one. */
export function linkedRecord({ id, ca_id }: LinkedKey): OutsideKey | undefined {
  const key = { id: idIn(id), ca_id: idIn(ca_id) }
  return key.id && key.ca_id ? key : undefined
}

import { textOf } from '@/lib'
import type { OutsideKey } from '@/server'
import type { LinkedKey } from './pageTypes'

/** The record that a link names, if it names one. */
export function linkedRecord({ id, ca_id }: LinkedKey): OutsideKey | undefined {
  const key = { id: textOf(id), ca_id: textOf(ca_id) }
  return key.id && key.ca_id ? key : undefined
}

import type { FlowMember } from '@/server'
import { push } from '@/shell'
import { idOf } from './flowNodes'

export function openPersonnelDetails(member: FlowMember): void {
  push('pages/workbench/personInfo', { id: idOf(member) })
}

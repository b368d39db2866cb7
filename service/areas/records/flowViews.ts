// Flows as the phones get them.
import type { FlowMember, FlowNode, MsgLine } from '@/server/types'
import { toFixedCopy } from '../../../src/lib/decimal.ts'
import { SECOND } from '../../../src/lib/time.ts'
import type { World } from '../../world.ts'
import { findUser, usernameOf } from '../accounts/world.ts'
import type { ServedForm } from '../applications/forms/fields.ts'
import type { Membership } from '../companies/world.ts'
import { holdersOf, routeOf, START } from './flowRoutes.ts'
import type { RunStep, SavedRecord } from './world.ts'

export function previewOf(
  world: World,
  form: ServedForm,
  { userId, companyId }: Membership,
  conditions: Record<string, unknown>,
): FlowNode[] {
  const personOf = (user_id: string): FlowMember => ({
    user_id,
    username: usernameOf(world, user_id),
    avatar: findUser(world, user_id)?.avatar,
  })
  const nodes = routeOf(form, conditions).map((node): FlowNode => {
    const { node_id, step_name, step_type, act_type = '', isChosen } = node
    const people = holdersOf(world, companyId, node).map(personOf)
    const mem = isChosen ? { ...Object.fromEntries(people.entries()), multi: true, range: {} } : people
    return { id: node_id, node_id, step_name, step_type, act_type, mem }
  })
  return [{ ...START, id: START.node_id, mem: [personOf(userId)] }, ...nodes]
}

export function flowNodesOf(world: World, { needsOpinion }: ServedForm, { flow }: SavedRecord): FlowNode[] {
  const memberOf = ({ userId, status, opinion, time }: RunStep): FlowMember => ({
    audit_user_id: userId,
    audit_username: usernameOf(world, userId),
    avatar: findUser(world, userId)?.avatar,
    status,
    attr_info: opinion,
    update_time: Math.floor(time / SECOND),
  })
  return flow.map(({ steps, ...node }, index) => ({
    ...node,
    run_flow_id: node.id,
    approve_opinion: index === 0 && needsOpinion ? '1' : '0',
    mem: steps.map(memberOf),
  }))
}

/** Cards and messages show amounts as they come. Sums are saved as numbers, and would lack their cents. */
export function writtenSums({ table_field }: ServedForm, { main }: SavedRecord): Record<string, string> {
  const sums = table_field.flatMap(({ element, field_sign }) => {
    const value = main[field_sign]
    return element === 'Money' && typeof value === 'number' ? [[field_sign, toFixedCopy(value)]] : []
  })
  return Object.fromEntries(sums) as Record<string, string>
}

/** What a message or a list says of a record: the values that its card shows. */
export function summaryOf(form: ServedForm, record: SavedRecord): MsgLine[] {
  const { head, table_field } = form
  const values = { ...record.main, ...writtenSums(form, record) }
  const template = `${head.field_main_title ?? ''} ${head.field_vice_title ?? ''}`
  const shown = table_field.filter(
    ({ field_sign, isHidden }) => !isHidden && template.includes(`#${field_sign}#`),
  )
  return shown.flatMap(({ field_sign, title }) => {
    const value = values[field_sign]
    return typeof value === 'string' && value ? [{ key: title, value, is_row: 1, is_hidden: 1 } as const] : []
  })
}

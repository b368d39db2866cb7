// From the server's nodes to what is shown. Nothing here changes a node.
import { SECOND, timeFormatFn } from '@/lib'
import type { DictItem, FlowMember, FlowNode, RecordView } from '@/server'

export type FlowLook = 'approved' | 'proceed' | 'nobe' | 'read' | 'noread' | 'refuse'

const [IN_PROGRESS, NOT_REACHED, PASSED] = [0, 1, 100]
const REFUSED = [2, 3, 10]
const TELLING = [IN_PROGRESS, NOT_REACHED, PASSED, ...REFUSED]

export const isStart = ({ step_type }: FlowNode) => step_type === 'start'
export const isNotifier = ({ step_type }: FlowNode) => step_type === 'notifier'

/** The dictionary with the names of a flow's states. Only the first `code` counts. */
export interface StateDictionary {
  code?: readonly string[]
  ca_id?: string
  company_id?: string
}

/** A record with style 1 is only sent to readers, and has no approvers to show. */
export const isCirculation = (appStyle: unknown) => Number(appStyle) === 1

export const membersOf = ({ mem }: FlowNode): FlowMember[] => (Array.isArray(mem) ? mem : [])

export const idOf = ({ user_id, workNo, audit_user_id }: FlowMember) =>
  user_id || workNo || audit_user_id || ''

export const nameOf = ({ userName, username, audit_username }: FlowMember) =>
  userName || username || audit_username || ''

const statusOf = ({ status }: FlowMember) => Number.parseInt(String(status))

export const isUnreached = (member: FlowMember) => statusOf(member) === NOT_REACHED
export const hasPassed = (member: FlowMember) => statusOf(member) === PASSED
export const hasRefused = (member: FlowMember) => REFUSED.includes(statusOf(member))
export const hasHandedOver = (member: FlowMember) => statusOf(member) === 20
export const hasRing = (member: FlowMember) => hasPassed(member) || hasHandedOver(member)

export function shownNodes(nodes: readonly FlowNode[], appStyle: unknown): FlowNode[] {
  return nodes.filter((node) => !isCirculation(appStyle) || isStart(node) || isNotifier(node))
}

export function lookOfMember(member: FlowMember, node: FlowNode): FlowLook {
  const status = statusOf(member)
  if (hasRefused(member)) return 'refuse'
  if (status === NOT_REACHED) return isNotifier(node) ? 'noread' : 'nobe'
  if (isNotifier(node) && TELLING.includes(status)) return 'read'
  return status === IN_PROGRESS ? 'proceed' : 'approved'
}

function lookOfApprovers(statuses: number[], act_type: FlowNode['act_type']): FlowLook {
  const isRefused = (status: number) => REFUSED.includes(status)
  if (act_type === 'or') {
    const decision = statuses.find((status) => status === PASSED || isRefused(status))
    if (decision !== undefined) return decision === PASSED ? 'approved' : 'refuse'
    return statuses.includes(IN_PROGRESS) ? 'proceed' : 'nobe'
  }
  if (statuses.some(isRefused)) return 'refuse'
  if (statuses.every((status) => status === NOT_REACHED)) return 'nobe'
  return statuses.every((status) => status === PASSED) ? 'approved' : 'proceed'
}

/** The look of a node with several readers. The first of `people` speaks for all; under "or", the first who has decided. */
function lookOfReaders(people: FlowMember[], node: FlowNode): FlowLook {
  const [first] = people
  if (node.act_type === 'or') {
    const decider = people.find((member) => hasPassed(member) || hasRefused(member))
    if (!decider) return 'noread'
    return hasPassed(decider) ? 'approved' : 'refuse'
  }
  if (node.act_type !== 'and') return first ? lookOfMember(first, node) : 'approved'
  if (!first) return 'noread'
  if (hasRefused(first)) return 'refuse'
  return hasPassed(first) ? 'approved' : 'read'
}

export function lookOf(node: FlowNode): FlowLook {
  const [first, second] = membersOf(node)
  if (!first || isStart(node)) return 'approved'
  if (!second) return lookOfMember(first, node)
  const telling = membersOf(node).filter((member) => TELLING.includes(statusOf(member)))
  return isNotifier(node)
    ? lookOfReaders(telling, node)
    : lookOfApprovers(telling.map(statusOf), node.act_type)
}

/**
 * A person's own entry in a flow. The step may be over because a colleague has decided, so only this entry tells what the
 * person has done. Somebody who handed a step over and got it back has two entries, of which the last counts.
 */
export const markOf = (uid: string, run_flow_id: string, nodes: readonly FlowNode[]) =>
  nodes
    .filter((node) => node.run_flow_id === run_flow_id)
    .flatMap(membersOf)
    .filter((member) => idOf(member) === uid)
    .at(-1)

/** Many flows depend on the department of whoever has begun them. The record's own values need not say who that was. */
export function withStarter<Saved extends Pick<RecordView, 'data' | 'flow'>>(record: Saved): Saved {
  const { data, flow } = record
  const starter = flow?.filter(isStart).flatMap(membersOf).map(idOf).find(Boolean)
  return {
    ...record,
    data: { ...data, main: { ...data.main, origin_dept: data.main.origin_dept ?? starter } },
  }
}

/** The node has passed, so a later step may be rejected to it. */
export function canRejectTo(node: FlowNode): boolean {
  const people = membersOf(node)
  return node.act_type === 'or' ? people.some(hasPassed) : people.length > 0 && people.every(hasPassed)
}

export function stateText(member: FlowMember, node: FlowNode, appr_state: readonly DictItem[]): string {
  if (isNotifier(node) && isUnreached(member)) return '未阅读'
  if (isNotifier(node) && hasPassed(member)) return '已阅读'
  return appr_state.find(({ dict_value }) => String(dict_value) === String(member.status))?.dict_label ?? ''
}

export function opinionText(member: FlowMember): string {
  return member.attr_info && !isUnreached(member) ? `意见：${member.attr_info}` : ''
}

/** How a node with several approvers is decided. */
export function ruleText(node: FlowNode): string {
  return isNotifier(node) ? '' : ({ and: '会签', or: '混签' }[node.act_type ?? ''] ?? '')
}

/** Up to ten digits are seconds, more are ms. */
function timeParts(time: FlowMember['update_time']) {
  const value = Number(time)
  return value > 0 ? timeFormatFn(String(value).length <= 10 ? value * SECOND : value) : undefined
}

export function nodeTime(time: FlowMember['update_time']): string {
  const parts = timeParts(time)
  return parts ? `${parts.m}月${parts.d}日 ${parts.h}:${parts.ms}` : ''
}

export function logTime(time: FlowMember['update_time']): string {
  const parts = timeParts(time)
  return parts ? `${parts.y}-${parts.m}-${parts.d} ${parts.h}:${parts.ms}:${parts.ss}` : ''
}

// What an approver can do with a step besides passing and deferring it.
import {
  canRejectTo,
  hasHandedOver,
  hasRefused,
  idOf,
  isNotifier,
  lookOf,
  markOf,
  membersOf,
  withoutRepeats,
} from '@/engines/approval'
import { isSameData } from '@/lib'
import type { useAdding } from '@/saving'
import { companyApi, companyApplicationApi as api } from '@/server'
import type { Arrival, FlowMember, FlowNode, FlowStep, Handover } from '@/server'

export const ACTIONS = {
  before: { bar: '前加签', to: '前加签人', missingText: '请选择前加签人！' },
  after: { bar: '后加签', to: '后加签人', missingText: '请选择后加签人！' },
  read: { bar: '送阅', to: '送阅至', missingText: '请选择送阅给什么人员！' },
  reject: { bar: '驳回', to: '驳回至', missingText: '请先选择要驳回至哪里！' },
  move: { bar: '移办', to: '移办给', missingText: '请选择移办给什么人员！' },
}

type Add = ReturnType<typeof useAdding>['add']

export type ActionType = keyof typeof ACTIONS

interface RejectOption {
  dict_label: string
  /** The `node_id`. */
  dict_value: string
}

export interface ActionQuery extends FlowStep {
  type: ActionType
  /** The application's title. */
  title: string
  step_name?: string
  rejectOption?: RejectOption[]
}

/** What the user has entered. */
export interface ActionDraft extends Pick<Handover, 'mem' | 'memo'> {
  target?: RejectOption
  act_type: 'and' | 'or'
  /** The id of the node that a countersign adds. */
  node_id: string
}

/** The names of the chosen people, or of the node that the flow goes back to. */
export const chosenIn = ({ target, mem }: ActionDraft) =>
  target?.dict_label ?? mem.map(({ username }) => username).join(',')

export const isCountersign = (type: ActionType) => type === 'before' || type === 'after'

/** The picker answers with a label, so nodes with the same name get numbers. */
export function rejectOptionsOf(nodes: readonly FlowNode[]): RejectOption[] {
  // After an earlier rejection, a node stands there twice, and its last turn may still lie ahead.
  const looks = new Map(nodes.map((node) => [node.node_id, lookOf(node)]))
  const passed = withoutRepeats(nodes.filter(canRejectTo), ({ node_id }) => node_id).filter(
    ({ node_id }) => !['proceed', 'nobe', 'noread'].includes(looks.get(node_id) ?? ''),
  )
  const names = passed.map(({ step_name }) => step_name)
  const taken = new Set(names)
  return passed.map(({ step_name, node_id }) => {
    let dict_label = step_name
    if (names.indexOf(step_name) !== names.lastIndexOf(step_name))
      for (let number = 1; taken.has(dict_label); number++) dict_label = `${step_name}（${number}）`
    taken.add(dict_label)
    return { dict_label, dict_value: node_id }
  })
}

// The server's own alphabet: "g" and "G" stand twice, "j" and "J" never.
const SYMBOLS = '0123456789abcdefghigklmnopqrstuvwxyzABCDEFGHIGKLMNOPQRSTUVWXYZ-~'

/** The time in base 64, and four symbols by chance. */
export function createid(time = Date.now(), chance = Math.random): string {
  const digits = Array.from({ length: 4 }, () => Math.floor(chance() * SYMBOLS.length))
  for (let rest = time; rest > 0; rest = Math.floor(rest / SYMBOLS.length))
    digits.unshift(rest % SYMBOLS.length)
  return digits
    .map((digit) => SYMBOLS.charAt(digit))
    .join('')
    .replaceAll('~', '')
    .replace('-', '_')
}

/** Why the action cannot be sent yet, if it cannot. */
export function faultOf(type: ActionType, { target, mem, memo }: ActionDraft): string | undefined {
  if (type === 'reject' ? !target : mem.length === 0) return ACTIONS[type].missingText
  return type === 'move' && memo === '' ? '请填写移办原因！' : undefined
}

/** What the flow shows of an action that has arrived: its new node, or the user's own mark. */
async function fetchTraces(query: ActionQuery, uid: string, sent: ActionDraft) {
  const { type, run_flow_id, run_flow_step_id } = query
  const { data } = await companyApi.api_companyApplication_approve({ run_flow_id, run_flow_step_id, uid })
  const flow = data.flow ?? []
  const chosen = sent.mem.map(({ user_id }) => user_id).sort()
  const nodesWhere = (isMeant: (node: FlowNode) => boolean) =>
    flow.filter(isMeant).map((node) => ({ id: String(node.id) }))
  const markWhere = (isMeant: (mark: FlowMember) => boolean) => {
    const mark = markOf(uid, run_flow_id, flow)
    return mark && isMeant(mark) ? [{ id: run_flow_step_id }] : []
  }
  switch (type) {
    case 'before':
    case 'after':
      return nodesWhere(({ node_id }) => node_id === sent.node_id)
    case 'read':
      // Another approver may have added readers, too.
      return nodesWhere((node) => isNotifier(node) && isSameData(membersOf(node).map(idOf).sort(), chosen))
    case 'reject':
      return markWhere(hasRefused)
    case 'move':
      return markWhere(hasHandedOver)
  }
}

function write(query: ActionQuery, uid: string, sent: ActionDraft, arrival: Arrival): Promise<unknown> {
  const { type, run_flow_id, run_flow_step_id, step_name = '' } = query
  const { mem, memo, act_type, node_id, target } = sent
  const step = { run_flow_step_id, uid, memo }
  const countersign = { ...step, mem, node_id, act_type }
  switch (type) {
    case 'before':
      return api.api_runFlow_before({ ...countersign, step_name: `${step_name}上一步` }, arrival)
    case 'after':
      return api.api_runFlow_after({ ...countersign, step_name: `${step_name}下一步` }, arrival)
    case 'read':
      return api.api_runFlow_read({ ...step, mem }, arrival)
    case 'reject':
      return api.api_runFlow_back({ ...step, run_flow_id, back_node_id: target?.dict_value ?? '' }, arrival)
    case 'move':
      // The server wants the flow's id under this name.
      return api.api_runFlow_turn({ ...step, mem, node_id: run_flow_id }, arrival)
  }
}

/** Gives nothing while the user has not decided whether to send the action once more. */
export function sendAction(query: ActionQuery, uid: string, draft: ActionDraft, add: Add) {
  const fetchAlike = (sent: ActionDraft) => fetchTraces(query, uid, sent)
  return add(draft, fetchAlike, (sent, arrival) => write(query, uid, sent, arrival))
}

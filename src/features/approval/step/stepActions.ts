// What an approver can do with a step besides passing and deferring it.
import {
  canRejectTo,
  hasHandedOver,
  hasRefused,
  idOf,
  isNotifier,
  markOf,
  membersOf,
} from '@/engines/approval'
import { companyApi, companyApplicationApi as api } from '@/server'
import type { FlowMember, FlowNode, FlowStep, Handover } from '@/server'
import type { useAdding } from '@/widgets'

export const ACTIONS = {
  before: { bar: '前加签', to: '前加签人', nobody: '请选择前加签人！' },
  after: { bar: '后加签', to: '后加签人', nobody: '请选择后加签人！' },
  read: { bar: '送阅', to: '送阅至', nobody: '请选择送阅给什么人员！' },
  reject: { bar: '驳回', to: '驳回至', nobody: '请先选择要驳回至哪里！' },
  move: { bar: '移办', to: '移办给', nobody: '请选择移办给什么人员！' },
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
  /** The application's. */
  title: string
  step_name?: string
  rejectOption?: RejectOption[]
}

/** What the user has entered. */
export interface ActionDraft extends Pick<Handover, 'mem' | 'memo'> {
  target?: RejectOption
  act_type: 'and' | 'or'
  /** For a countersign's new node. */
  node_id: string
}

export const isCountersign = (type: ActionType) => type === 'before' || type === 'after'

/** The picker answers with a label, so nodes of one name are numbered. */
export function rejectOptionsOf(nodes: readonly FlowNode[]): RejectOption[] {
  const passed = nodes.filter(canRejectTo)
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
  if (type === 'reject' ? !target : mem.length === 0) return ACTIONS[type].nobody
  return type === 'move' && memo === '' ? '请填写移办原因！' : undefined
}

async function fetchNodes({ run_flow_id, run_flow_step_id }: FlowStep, uid: string): Promise<FlowNode[]> {
  const { data } = await companyApi.api_companyApplication_approve({ run_flow_id, run_flow_step_id, uid })
  return data.flow ?? []
}

/** The nodes that send the record to just these people. */
async function fetchReaders(query: FlowStep, uid: string, mem: ActionDraft['mem']) {
  const wanted = mem.map(({ user_id }) => user_id).join()
  const nodes = (await fetchNodes(query, uid)).filter(isNotifier)
  return nodes
    .filter((node) => membersOf(node).map(idOf).join() === wanted)
    .map(({ node_id }) => ({ id: node_id }))
}

/** Gives nothing where the user has not decided yet whether to send it once more. */
export function sendAction(query: ActionQuery, uid: string, draft: ActionDraft, add: Add): Promise<unknown> {
  const { run_flow_id, run_flow_step_id, step_name = '' } = query
  const { mem, memo, act_type, node_id, target } = draft
  const step = { run_flow_step_id, uid, memo }
  const hasAdded = async () => (await fetchNodes(query, uid)).some((node) => node.node_id === node_id)
  const hasMark = (isMeant: (mark: FlowMember) => boolean) => async () => {
    const mark = markOf(uid, run_flow_id, await fetchNodes(query, uid))
    return mark !== undefined && isMeant(mark)
  }
  switch (query.type) {
    case 'before':
    case 'after': {
      const isBefore = query.type === 'before'
      const countersign = {
        ...step,
        mem,
        node_id,
        act_type,
        step_name: step_name + (isBefore ? '上一步' : '下一步'),
      }
      const send = isBefore ? api.api_runFlow_before : api.api_runFlow_after
      return send(countersign, { hasArrived: hasAdded })
    }
    case 'read':
      return add(
        { ...step, mem },
        { fetchAlike: (sent) => fetchReaders(query, uid, sent.mem) },
        api.api_runFlow_read,
      )
    case 'reject':
      return api.api_runFlow_back(
        { ...step, run_flow_id, back_node_id: target?.dict_value ?? '' },
        { hasArrived: hasMark(hasRefused) },
      )
    case 'move':
      // The server wants the flow's id under this name.
      return api.api_runFlow_turn(
        { ...step, mem, node_id: run_flow_id },
        { hasArrived: hasMark(hasHandedOver) },
      )
  }
}

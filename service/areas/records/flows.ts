import type { ApprovalView, DictItem, FormField } from '@/server/types'
import { caller, object, oneOf, ownId, objects, Refusal, text, type Answers, type Call } from '../../call.ts'
import { colleaguesIn, expectRoute, routeOf, START } from './flowRoutes.ts'
import { previewOf } from './flowViews.ts'
import {
  countersign,
  defer,
  findStep,
  handOver,
  isDue,
  markRead,
  pass,
  reject,
  reroute,
  sendToRead,
  STATUS,
} from './runFlow.ts'
import type { Turn } from './runFlow.ts'
import { applicationOfRecord, findApplication, recordView, takeEdits } from './savedRecords.ts'

const STATUS_LABELS = {
  asked: '审批中',
  waiting: '未审批',
  rejected: '已驳回',
  withdrawn: '已撤销',
  voided: '已作废',
  handedOver: '已移办',
  passed: '已审批',
} satisfies Record<keyof typeof STATUS, string>

export const STATUS_CODES: DictItem[] = Object.entries(STATUS).map(([name, status]) => ({
  dict_label: STATUS_LABELS[name as keyof typeof STATUS],
  dict_value: String(status),
}))

function ownTurn(call: Call): Turn {
  ownId(call)
  return findStep(call)
}

function dueTurn(call: Call): Turn {
  const turn = ownTurn(call)
  if (!isDue(turn)) throw new Refusal('该步骤已处理，或还未轮到您')
  return turn
}

/** A submitter to whom the record has come back may change all that they could fill. */
function openFields({ world, record, node }: Turn): FormField[] {
  const { table_field, approversEdit = [] } = applicationOfRecord(world, record).form
  return table_field.filter(
    ({ field_sign, status }) =>
      approversEdit.includes(field_sign) || (node.node_id === START.node_id && status === '1'),
  )
}

function chosenPeople(call: Call): string[] {
  const people = colleaguesIn(call, 'user_id')
  if (people.length === 0) throw new Refusal('请选择人员')
  return people
}

function addApprovers(call: Call, side: 'before' | 'after') {
  const [node_id, step_name] = [text(call, 'node_id'), text(call, 'step_name')]
  const head = { node_id, step_name, act_type: oneOf(call, 'act_type', ['and', 'or']) }
  // The node's id tells a second try, after an answer that was lost, from a second countersign.
  if (!ownTurn(call).record.flow.some((node) => node.node_id === node_id))
    countersign(dueTurn(call), side, head, chosenPeople(call), text(call, 'memo'))
  return { msg: '加签成功' }
}

export const flowAnswers: Answers = {
  'POST /api/runFlow/flow'(call) {
    const membership = caller(call)
    const conditions = object(call, 'flow_condition').fields
    // An approver needs no right to the application.
    const { form } = findApplication(call)
    for (const sign of form.condition_field ?? [])
      if (conditions[sign] === undefined) throw new Refusal(`缺少审批条件 ${sign}`)
    return { data: previewOf(call.world, form, membership, conditions) }
  },

  'POST /api/companyApplication/approve'(call) {
    const turn = ownTurn(call)
    oneOf(call, 'run_flow_id', [turn.node.id])
    markRead(turn)
    const application = applicationOfRecord(call.world, turn.record)
    const view = recordView(call.world, application, turn.record)
    const open = openFields(turn)
    const table_field = (application.form.isShownByPart ? [] : view.config.table_field).map((field) => ({
      ...field,
      status: open.includes(field) ? '1' : '0',
    }))
    const base = { approve: isDue(turn) ? 1 : 0, app_name: application.app_name, code: view.config.code }
    return { data: { ...view, config: { ...view.config, table_field }, base } satisfies ApprovalView }
  },

  'POST /api/companyApplication/doApprove'(call) {
    const turn = dueTurn(call)
    const opinion = text(call, 'attr_info')
    const { record } = turn
    const { form } = applicationOfRecord(call.world, record)
    oneOf(call, 'run_flow_id', [turn.node.id])
    if (form.needsOpinion && !opinion) throw new Refusal('审批意见不能为空')
    const edited = takeEdits(call, openFields(turn), record)
    const isRerouted = call.fields.new_flow !== undefined
    const sent = isRerouted
      ? objects(call, 'new_flow').map(({ fields }) => fields)
      : routeOf(form, record.main)
    expectRoute(form, edited.main, sent)

    Object.assign(record, edited)
    if (isRerouted) reroute(turn)
    pass(turn, opinion)
    return { msg: '审批成功' }
  },

  'POST /api/runFlow/defer'(call) {
    defer(dueTurn(call), text(call, 'memo'))
    return { msg: '已暂缓' }
  },

  'POST /api/runFlow/before': (call) => addApprovers(call, 'before'),
  'POST /api/runFlow/after': (call) => addApprovers(call, 'after'),

  'POST /api/runFlow/read'(call) {
    sendToRead(dueTurn(call), chosenPeople(call), text(call, 'memo'))
    return { msg: '送阅成功' }
  },

  'POST /api/runFlow/back'(call) {
    const turn = dueTurn(call)
    oneOf(call, 'run_flow_id', [turn.node.id])
    const behind = turn.record.flow.slice(0, turn.record.flow.indexOf(turn.node))
    const target = behind.reverse().find(({ node_id }) => node_id === text(call, 'back_node_id'))
    if (!target) throw new Refusal('不能驳回至该节点')
    reject(turn, target, text(call, 'memo'))
    return { msg: '驳回成功' }
  },

  'POST /api/runFlow/turn'(call) {
    const turn = dueTurn(call)
    oneOf(call, 'node_id', [turn.node.id])
    handOver(turn, chosenPeople(call), text(call, 'memo'))
    return { msg: '移办成功' }
  },
}

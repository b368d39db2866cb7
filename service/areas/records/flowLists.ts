// A user's own flows, and their recycle bin.
import type { FlowCounts, FlowList, FlowListConfig, FlowListItem, RecycleEntry } from '@/server/types'
import {
  caller,
  paged,
  readFilter,
  Refusal,
  signedInUser,
  texts,
  type Answers,
  type Call,
} from '../../call.ts'
import type { World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import { options } from '../messages/listForms.ts'
import { summaryOf } from './flowViews.ts'
import { expectNewest } from './recordActions.ts'
import { askAgain, isDue, STATUS, turnsOf, type Turn } from './runFlow.ts'
import { addEditLog, applicationOfRecord, expectUnique } from './savedRecords.ts'
import type { SavedRecord } from './world.ts'

const PAGE_SIZE = 10
const TABS = { apply: 1, approve: 2, send: 3 }

function filterFields(call: Call, timeTitle: string): NonNullable<FlowListConfig['search']> {
  const { currentCompanyId } = signedInUser(call)
  const forms = call.world.applications.filter(
    ({ companyId, form }) => form && companyId === currentCompanyId,
  )
  return [
    { type: 'search', key: 'title', title: '标题', placeholder: '请输入关键词', value: '' },
    {
      type: 'enum',
      key: 'ca_id',
      title: '应用',
      value: forms.map(({ ca_id, app_name }) => ({ param: ca_id, text: app_name })),
    },
    { type: 'time', key: 'time', title: timeTitle, value: 0, dataType: '3' },
  ]
}

/** Without pages of its application's own, a record is opened on `page`. */
function cardOf(world: World, record: SavedRecord, page: string, timeTitle: string, time: number) {
  const { form, app_name, ca_id, app_id, companyId, custom_url } = applicationOfRecord(world, record)
  const title = `${usernameOf(world, record.userId)}提交的${app_name}`
  const content = [
    ...summaryOf(form, record),
    { key: timeTitle, value: time, valType: 'time', is_row: 1 } as const,
  ]
  const url = custom_url ?? page
  return { title, content, url, is_urgent: record.isUrgent, time, ca_id, app_id, companyId }
}

function itemOf(turn: Turn) {
  const { world, record, node, step } = turn
  const flow_type = { start: TABS.apply, approver: TABS.approve, notifier: TABS.send }[node.step_type]
  const isDone = flow_type !== TABS.apply && step.time > 0 && !isDue(turn)
  return {
    ...cardOf(world, record, '/pages/home/examine', '发起时间', record.createdAt),
    flow_type,
    finished: record.status === 0 ? 0 : 1,
    is_read: flow_type !== TABS.send || step.status === STATUS.passed,
    status: isDone ? 2 : 1,
    genre: flow_type === TABS.send ? 2 : 1,
    skip_id: record.id,
    run_flow_id: node.id,
    run_flow_step_id: step.id,
  }
}

/** Every step that has come to the user, the newest first. */
function ownFlows(call: Call) {
  const user = signedInUser(call)
  return call.world.records
    .flatMap((record) => turnsOf(call.world, record).reverse())
    .filter(({ node, step }) => step.userId === user.id && (step.isAsked || node.step_type === 'start'))
    .map(itemOf)
    .filter(({ companyId }) => companyId === user.currentCompanyId)
}

function ownBin(call: Call) {
  const user = signedInUser(call)
  return call.world.recycled.filter(
    ({ userId, record }) =>
      userId === user.id && applicationOfRecord(call.world, record).companyId === user.currentCompanyId,
  )
}

function pageOf<Item extends object>(call: Call, items: Item[]): { data: FlowList<Item> } {
  caller(call)
  return { data: { list: paged(call, items.filter(readFilter(call)), PAGE_SIZE).list, page_size: PAGE_SIZE } }
}

export const flowListAnswers: Answers = {
  'GET /api/myFlow/lists'(call) {
    const flows = ownFlows(call)
    const countOf = (tab: number) => flows.filter(({ flow_type }) => flow_type === tab).length
    const counts = { apply: countOf(TABS.apply), approve: countOf(TABS.approve), send: countOf(TABS.send) }
    return { data: counts satisfies FlowCounts }
  },

  'GET /api/myFlow/tab'(call) {
    const tab = ['我发起的', '由我审批', '抄送给我'].map((text, index) => ({ text, value: index + 1 }))
    const finished = { key: 'finished', title: '状态', value: options([0, '未完成'], [1, '已完成']) }
    const search = [...filterFields(call, '发起时间'), { ...finished, type: 'enum', isSingle: true } as const]
    return { data: { tab, tab_type: 'flow_type', search } satisfies FlowListConfig }
  },

  'GET /api/myFlow/flow': (call) => pageOf<FlowListItem>(call, ownFlows(call)),

  'GET /api/recycle/config': (call) => ({ data: filterFields(call, '删除时间') }),

  'GET /api/recycle/list'(call) {
    const entries = ownBin(call).map(({ id, record, time }) => ({
      ...cardOf(call.world, record, '/pages/workbench/indexForm', '删除时间', time),
      id,
      data_id: record.id,
    }))
    return pageOf<RecycleEntry>(call, entries)
  },

  'POST /api/recycle/restore'(call) {
    const { world } = call
    const ids = new Set(texts(call, 'id'))
    const entries = ownBin(call).filter(({ id }) => ids.has(id))
    if (ids.size === 0 || entries.length < ids.size) throw new Refusal('数据不存在或已恢复')
    const records = [...world.records, ...entries.map(({ record }) => record)]
    // A number may have been given again meanwhile, or a project another budget.
    for (const { record } of entries) {
      const application = applicationOfRecord(world, record)
      const others = records.filter((held) => held !== record && held.ca_id === record.ca_id)
      expectUnique(application, record, others)
      if (record.status === STATUS.asked) expectNewest(application, record, others)
    }
    for (const { record } of entries)
      addEditLog(world, record, { type: 'recovery', username: signedInUser(call).username })
    world.recycled = world.recycled.filter((entry) => !entries.includes(entry))
    world.records = records.sort((a, b) => b.createdAt - a.createdAt)
    for (const { record } of entries) askAgain(world, record)
    return { msg: '恢复成功' }
  },
}

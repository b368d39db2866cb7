// What is done with records, whichever request asks for it: the common ones, or those that an application has of its own.
import type { RecordList, RecordListConfig, RecordListEntry, RecordView } from '@/server/types'
import { objects, oneOf, paged, Refusal, signedInUser, type Call, type Success } from '../../call.ts'
import { nextId } from '../../world.ts'
import { findMembership, isAdministrator } from '../companies/world.ts'
import { expectRoute, picksOf, routeOf } from './flowRoutes.ts'
import { summaryOf } from './flowViews.ts'
import { mayChange, repeal, settleTodos, startFlow, STATUS, wasRefused } from './runFlow.ts'
import {
  applicationOf,
  discard,
  listConfig,
  recordOf,
  recordsOf,
  recordView,
  searchRecords,
  takeFields,
  type FormApplication,
} from './savedRecords.ts'
import type { SavedRecord } from './world.ts'

/** One in the caller's recycle bin can still be looked at. */
export function recordOrDeleted(call: Call, field = 'id'): SavedRecord {
  const application = applicationOf(call)
  const { id: userId } = signedInUser(call)
  const deleted = call.world.recycled.find(
    (entry) => entry.userId === userId && entry.record.id === call.fields[field],
  )
  return deleted?.record.ca_id === application.ca_id ? deleted.record : recordOf(call, application, field)
}

/** Its approvers have passed it, and it counts. What has readers only stays its writer's. */
const isApproved = ({ form }: FormApplication, { status, main }: SavedRecord) =>
  status === STATUS.passed && routeOf(form, main).some(({ step_type }) => step_type === 'approver')

const isLocked = (call: Call, application: FormApplication, record: SavedRecord) =>
  isApproved(application, record) || !mayChange(record, signedInUser(call).id)

function changeableRecord(call: Call): SavedRecord {
  const application = applicationOf(call)
  const record = recordOf(call, application)
  if (isLocked(call, application, record)) throw new Refusal('该数据已不能修改或作废')
  return record
}

/** Of two records that each hold the whole, the later one would undo the other. */
export function expectNewest(
  { form: { wholeOf }, app_name }: FormApplication,
  { main, createdAt }: Pick<SavedRecord, 'main' | 'createdAt'>,
  others: SavedRecord[],
): void {
  const rivals = wholeOf ? others.filter((other) => other.main[wholeOf] === main[wholeOf]) : []
  if (rivals.some(({ status }) => status === STATUS.asked)) throw new Refusal(`该项目已有${app_name}正在审批`)
  if (rivals.some((other) => other.status === STATUS.passed && other.createdAt > createdAt))
    throw new Refusal(`该项目已有更新的${app_name}`)
}

/** Stores a new record, or the one that `id` names, and starts its flow. */
export function saveRecord(call: Call): Success {
  const { id: userId } = signedInUser(call)
  const application = applicationOf(call)
  const edited = call.fields.id === undefined ? undefined : changeableRecord(call)
  const content = {
    ...takeFields(call, application, edited),
    isUrgent: oneOf(call, 'expedite_status', [0, 1]) === 1,
  }
  const { form, ca_id } = application
  const others = recordsOf(call.world, application).filter((held) => held !== edited)
  expectNewest(application, { createdAt: call.world.now(), ...edited, ...content }, others)
  const keepsFlow = edited && call.fields.flow === undefined
  const sent = keepsFlow ? routeOf(form, edited.main) : objects(call, 'flow').map(({ fields }) => fields)
  expectRoute(form, content.main, sent)
  if (keepsFlow && wasRefused(edited)) throw new Refusal('该数据已被驳回，请重新选择审批流程')
  const picks = keepsFlow ? undefined : picksOf(call, form)

  const fresh = { ca_id, userId, status: 0, createdAt: call.world.now(), editLogs: [], flow: [], log: [] }
  const record = Object.assign(edited ?? { ...fresh, id: nextId(call.world) }, content)
  if (!edited) call.world.records.unshift(record)
  if (picks) startFlow(call.world, record, picks)
  else settleTodos(call.world, record)
  return { msg: '保存成功' }
}

/** A record as its page shows it to the caller. */
export function viewRecord(call: Call): RecordView {
  const application = applicationOf(call)
  const record = recordOrDeleted(call)
  const view = recordView(call.world, application, record)
  const lock = isLocked(call, application, record) ? 1 : 0
  Object.assign(view.data.main, { is_edit: lock, is_repeal: lock })
  return view
}

export function repealRecord(call: Call): Success {
  repeal(call.world, changeableRecord(call))
  return { msg: '作废成功' }
}

export function deleteRecords(call: Call, ids: string[]): Success {
  const { id: userId } = signedInUser(call)
  const application = applicationOf(call)
  const chosen = [...new Set(ids)].map((id) => recordOf({ ...call, fields: { id } }, application))
  const membership = findMembership(call.world, userId, application.companyId)
  const mayDeleteAll = membership && isAdministrator(membership)
  if (!mayDeleteAll && chosen.some((record) => record.userId !== userId))
    throw new Refusal('只能删除自己发起的数据')
  const approved = mayDeleteAll ? [] : chosen.filter((record) => isApproved(application, record))
  if (approved[0]) {
    const name = summaryOf(application.form, approved[0])[0]?.value ?? application.app_name
    const count = approved.length > 1 ? `等${approved.length}条数据` : ''
    throw new Refusal(`【${name}】${count}已审批通过，只能由管理员删除`)
  }
  for (const record of chosen) discard(call.world, record, userId)
  return { msg: '删除成功' }
}

/** A list of attachments names a record once for each of its files, and once if it has none. */
function cardsOf({ form: { head } }: FormApplication, entry: RecordListEntry): RecordListEntry[] {
  const key = head.field_url
  if (typeof key !== 'string') return [entry]
  const files = [entry[key]].flat()
  return files.length > 0 ? files.map((file) => ({ ...entry, [key]: [file] })) : [entry]
}

/** A page of records. The first request also asks how they are shown. */
export function listRecords(
  call: Call,
  configOf: (application: FormApplication) => RecordListConfig = listConfig,
): { data: RecordList } {
  const application = applicationOf(call)
  const cards = searchRecords(call, application).flatMap((entry) => cardsOf(application, entry))
  const config = oneOf(call, 'link_status', [0, 1]) === 0 ? configOf(application) : undefined
  const { reply_title } = application.form
  return { data: { reply_status: reply_title ? 1 : 0, reply_title, config, content: paged(call, cards, 10) } }
}

import type { ApplicationDefinition, FieldChange, RecordList, RecordListEntry } from '@/server/types'
import { SECOND } from '../../../src/lib/time.ts'
import {
  caller,
  oneOf,
  ownId,
  ownMembership,
  paged,
  objects,
  Refusal,
  signedInUser,
  text,
  texts,
  type Answers,
  type Call,
} from '../../call.ts'
import { nextId } from '../../world.ts'
import { findMembership, isAdministrator } from '../companies/world.ts'
import { findNotice } from '../notices/notices.ts'
import { expectRoute, picksOf, routeOf } from './flowRoutes.ts'
import { findNode, mayChange, repeal, startFlow } from './runFlow.ts'
import {
  addEditLog,
  applicationOf,
  definitionOf,
  discard,
  filesWith,
  isTaken,
  listConfig,
  recordOf,
  recordsOf,
  recordView,
  searchRecords,
  takeFields,
  type FormApplication,
} from './savedRecords.ts'
import type { SavedRecord } from './world.ts'

/** A list of attachments names a record once for each of its files. */
function cardsOf({ form: { head } }: FormApplication, entry: RecordListEntry): RecordListEntry[] {
  const key = head.field_url
  return typeof key === 'string' ? [entry[key]].flat().map((file) => ({ ...entry, [key]: [file] })) : [entry]
}

/** One in the caller's recycle bin can still be looked at. */
function recordOrDeleted(call: Call, field = 'id'): SavedRecord {
  const [application, { id: userId }] = [applicationOf(call), signedInUser(call)]
  const deleted = call.world.recycled.find(
    (entry) => entry.userId === userId && entry.record.id === call.fields[field],
  )
  return deleted?.record.ca_id === application.ca_id ? deleted.record : recordOf(call, application, field)
}

/** An approver names the record by its flow, and needs no right to its application. */
function loggedRecord(call: Call): Pick<SavedRecord, 'editLogs'> {
  if (call.fields.run_flow_id) return findNode(call).record
  return findNotice(call, 'data_id') ?? recordOrDeleted(call, 'data_id')
}

function changeableRecord(call: Call): SavedRecord {
  const record = recordOf(call, applicationOf(call))
  if (!mayChange(call.world, record, ownId(call))) throw new Refusal('该数据已不能修改或作废')
  return record
}

export const formAnswers: Answers = {
  'POST /api/companyApplication/getApp'(call) {
    const [{ userId: uid, companyId: company_id }, { form, ca_id, app_detail }] = [
      caller(call),
      applicationOf(call),
    ]
    return {
      data: {
        ...definitionOf(form),
        company_id,
        ca_id,
        uid,
        application: { app_detail },
      } satisfies ApplicationDefinition,
    }
  },

  'POST /api/companyApplication/save'(call) {
    const [{ userId }, application] = [caller(call), applicationOf(call)]
    const edited = call.fields.id === undefined ? undefined : changeableRecord(call)
    const content = {
      ...takeFields(call, application, edited),
      isUrgent: oneOf(call, 'expedite_status', [0, 1]) === 1,
    }
    const { form, ca_id } = application
    const keepsFlow = edited && call.fields.flow === undefined
    const sent = keepsFlow ? routeOf(form, edited.main) : objects(call, 'flow').map(({ fields }) => fields)
    expectRoute(form, content.main, sent)
    const picks = keepsFlow ? undefined : picksOf(call, form)

    const fresh = { ca_id, userId, status: 0, createdAt: Date.now(), editLogs: [], flow: [], log: [] }
    const record = Object.assign(edited ?? { ...fresh, id: nextId(call.world) }, content)
    if (!edited) call.world.records.unshift(record)
    if (picks) startFlow(call.world, record, picks)
    return { msg: '保存成功' }
  },

  'POST /api/companyApplication/edit'(call) {
    const [{ world }, userId, application] = [call, ownId(call), applicationOf(call)]
    const record = recordOrDeleted(call)
    const view = recordView(world, application, record)
    const lock = mayChange(world, record, userId) ? 0 : 1
    Object.assign(view.data.main, { is_edit: lock, is_repeal: lock })
    return { data: view }
  },

  'POST /api/companyApplication/repeal'(call) {
    repeal(call.world, changeableRecord(call))
    return { msg: '作废成功' }
  },

  'POST /api/companyApplication/delete'(call) {
    const [userId, application] = [ownId(call), applicationOf(call)]
    const chosen = [...new Set(texts(call, 'id'))].map((id) =>
      recordOf({ ...call, fields: { id } }, application),
    )
    const membership = findMembership(call.world, userId, application.companyId)
    const mayDeleteAll = membership && isAdministrator(membership)
    if (!mayDeleteAll && chosen.some((record) => record.userId !== userId))
      throw new Refusal('只能删除自己发起的数据')
    for (const record of chosen) discard(call.world, record, userId)
    return { msg: '删除成功' }
  },

  'POST /api/companyApplication/list'(call) {
    caller(call)
    const application = applicationOf(call)
    const cards = searchRecords(call, application).flatMap((entry) => cardsOf(application, entry))
    const config = oneOf(call, 'link_status', [0, 1]) === 0 ? listConfig(application) : undefined
    const { reply_title } = application.form
    const replies = { reply_status: reply_title ? 1 : 0, reply_title }
    return { data: { ...replies, config, content: paged(call, cards, 10) } satisfies RecordList }
  },

  'POST /api/companyApplication/verify'(call) {
    ownMembership(call, 'company_id')
    const others = recordsOf(call.world, applicationOf(call)).filter(({ id }) => id !== text(call, 'id'))
    if (isTaken(others, text(call, 'field_sign'), text(call, 'field_value'))) throw new Refusal('已存在')
    return {}
  },

  'GET /api/form_record/get_record': (call) => ({ data: loggedRecord(call).editLogs }),

  'POST /api/form_record/set_record'(call) {
    const record = loggedRecord(call)
    const content = objects(call, 'content').map(({ fields }) => fields as unknown as FieldChange)
    if (content.length === 0) throw new Refusal('参数 content 不正确')
    addEditLog(record, { username: signedInUser(call).username, content })
    return {}
  },

  'POST /application/reply/save'(call) {
    caller(call)
    const application = applicationOf(call)
    const [record, reply_content] = [recordOf(call, application), text(call, 'reply_content')]
    const ids = objects(call, 'reply_file').map((file) => text(file, 'id'))
    const reply_file = filesWith(call.world, ids)
    if (!application.form.reply_title || record.reply) throw new Refusal('该数据已回复或无需回复')
    if (reply_content.length > 300) throw new Refusal('回复内容不能超过300字')
    if (reply_file.length < ids.length) throw new Refusal('附件不存在')
    record.reply = { create_time: Math.floor(Date.now() / SECOND), reply_content, reply_file }
    return { msg: '回复成功' }
  },
}

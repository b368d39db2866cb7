import type { ApplicationDefinition, FieldChange } from '@/server/types'
import { SECOND } from '../../../src/lib/time.ts'
import {
  caller,
  objects,
  oneOf,
  ownId,
  ownMembership,
  Refusal,
  signedInUser,
  text,
  texts,
  type Answers,
  type Call,
  type Success,
} from '../../call.ts'
import { findNotice } from '../notices/notices.ts'
import { unstoredShipment } from '../outsiders/shipments.ts'
import {
  deleteRecords,
  listRecords,
  recordOrDeleted,
  repealRecord,
  saveRecord,
  viewRecord,
} from './recordActions.ts'
import { tellOfReply } from './replies.ts'
import { findNode, STATUS } from './runFlow.ts'
import {
  addEditLog,
  applicationOf,
  definitionOf,
  filesWith,
  isTaken,
  linkedRecord,
  recordOf,
  recordsOf,
  type FormApplication,
} from './savedRecords.ts'
import type { SavedRecord } from './world.ts'

/** An approver names the record by its flow, and needs no right to its application. */
function loggedRecord(call: Call): Pick<SavedRecord, 'editLogs'> {
  if (call.fields.run_flow_id) return findNode(call).record
  return findNotice(call, 'data_id') ?? recordOrDeleted(call, 'data_id')
}

function keepReply(call: Call, { form }: FormApplication, record: SavedRecord, limit: number): Success {
  const reply_content = text(call, 'reply_content')
  const ids = objects(call, 'reply_file').map((file) => text(file, 'id'))
  const reply_file = filesWith(call.world, ids)
  if (!form.reply_title || record.reply) throw new Refusal('该数据已回复或无需回复')
  if (reply_content.trim() === '' && ids.length === 0) throw new Refusal('请填写回复内容或添加图片')
  if (reply_content.length > limit) throw new Refusal(`回复内容不能超过${limit}字`)
  if (reply_file.length < ids.length) throw new Refusal('附件不存在')
  record.reply = { create_time: Math.floor(call.world.now() / SECOND), reply_content, reply_file }
  tellOfReply(call.world, record, call.token ? signedInUser(call).username : '')
  return { msg: '回复成功' }
}

export const formAnswers: Answers = {
  'POST /api/companyApplication/getApp'(call) {
    const { userId: uid, companyId: company_id } = caller(call)
    const { form, ca_id, app_detail } = applicationOf(call)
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
    caller(call)
    const shipment = call.fields.supply_id === undefined ? undefined : unstoredShipment(call)
    const answer = saveRecord(call)
    if (shipment) shipment.isInStock = true
    return answer
  },

  'POST /api/companyApplication/edit'(call) {
    ownId(call)
    return { data: viewRecord(call) }
  },

  'POST /api/companyApplication/repeal'(call) {
    ownId(call)
    return repealRecord(call)
  },

  'POST /api/companyApplication/delete'(call) {
    ownId(call)
    return deleteRecords(call, texts(call, 'id'))
  },

  'POST /api/companyApplication/list'(call) {
    caller(call)
    return listRecords(call)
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
    // Some pages also tell of a save that has changed nothing.
    if (content.length > 0) addEditLog(call.world, record, { username: signedInUser(call).username, content })
    return {}
  },

  'POST /application/reply/save'(call) {
    // Whoever answers by a link has no account, and more room.
    if (!call.token) {
      const { application, record } = linkedRecord(call)
      if (record.status === STATUS.voided) throw new Refusal('该投诉已作废，无需回复')
      oneOf(call, 'company_id', [application.companyId])
      return keepReply(call, application, record, 1000)
    }
    caller(call)
    const application = applicationOf(call)
    return keepReply(call, application, recordOf(call, application), 300)
  },
}

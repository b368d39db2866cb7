import type { ApplicationDefinition, FieldChange, RecordList, RecordListEntry } from '@/server/records'
import { timeFormatFn } from '../../src/lib/time.ts'
import {
  caller,
  oneOf,
  ownMembership,
  paged,
  records,
  Refusal,
  signedInUser,
  text,
  type Area,
} from '../call.ts'
import {
  applicationOf,
  isTaken,
  listConfig,
  recordOf,
  recordsOf,
  recordView,
  searchRecords,
  takeFields,
  type FormApplication,
} from '../savedRecords.ts'
import { nextId } from '../world.ts'

/** A list of attachments names a record once for each of its files. */
function cardsOf({ form: { head } }: FormApplication, entry: RecordListEntry): RecordListEntry[] {
  const key = head.field_url
  return typeof key === 'string' ? [entry[key]].flat().map((file) => ({ ...entry, [key]: [file] })) : [entry]
}

export const formsArea: Area = {
  'POST /api/companyApplication/getApp'(call) {
    const [{ userId: uid, companyId: company_id }, { form, ca_id, app_detail }] = [
      caller(call),
      applicationOf(call),
    ]
    const { head, searchedBy, ...definition } = form
    return {
      data: {
        ...definition,
        company_id,
        ca_id,
        uid,
        application: { app_detail },
      } satisfies ApplicationDefinition,
    }
  },

  'POST /api/companyApplication/save'(call) {
    const [{ userId }, application] = [caller(call), applicationOf(call)]
    const edited = call.fields.id === undefined ? undefined : recordOf(call, application)
    if (edited && edited.userId !== userId) throw new Refusal('只能修改自己发起的数据')
    const content = {
      ...takeFields(call, application, edited),
      isUrgent: oneOf(call, 'expedite_status', [0, 1]) === 1,
    }
    if (edited) Object.assign(edited, content)
    else
      call.world.records.unshift({
        ...content,
        id: nextId(call.world),
        ca_id: application.ca_id,
        userId,
        status: 0,
        editLogs: [],
      })
    return { msg: '保存成功' }
  },

  'POST /api/companyApplication/edit'(call) {
    oneOf(call, 'uid', [signedInUser(call).id])
    const application = applicationOf(call)
    return { data: recordView(call.world, application, recordOf(call, application)) }
  },

  'POST /api/companyApplication/list'(call) {
    caller(call)
    const application = applicationOf(call)
    const cards = searchRecords(call, application).flatMap((entry) => cardsOf(application, entry))
    const config = oneOf(call, 'link_status', [0, 1]) === 0 ? listConfig(application) : undefined
    return { data: { config, content: paged(call, cards, 10) } satisfies RecordList }
  },

  'POST /api/companyApplication/verify'(call) {
    ownMembership(call, 'company_id')
    const others = recordsOf(call.world, applicationOf(call)).filter(({ id }) => id !== text(call, 'id'))
    if (isTaken(others, text(call, 'field_sign'), text(call, 'field_value'))) throw new Refusal('已存在')
    return {}
  },

  'POST /api/systemSource/source'(call) {
    const [{ companyId }, user] = [caller(call), signedInUser(call)]
    const project = call.world.projects.find(
      (held) => held.companyId === companyId && held.sn === call.fields.project_sn,
    )
    const sources = new Map(
      Object.entries({
        source_username: user.username,
        source_user_id: user.id,
        source_prj_name: project?.title,
        source_prj_code: project?.sn,
      }),
    )
    return { data: { source: sources.get(text(call, 'formId')) ?? '' } }
  },

  'GET /api/form_record/get_record': (call) => ({
    data: recordOf(call, applicationOf(call), 'data_id').editLogs,
  }),

  'POST /api/form_record/set_record'(call) {
    const record = recordOf(call, applicationOf(call), 'data_id')
    const content = records(call, 'content').map(({ fields }) => fields as unknown as FieldChange)
    if (content.length === 0) throw new Refusal('参数 content 不正确')
    const { y, m, d, h, ms, ss } = timeFormatFn(Date.now())
    record.editLogs.unshift({
      username: signedInUser(call).username,
      create_time: `${y}-${m}-${d} ${h}:${ms}:${ss}`,
      content,
    })
    return {}
  },
}

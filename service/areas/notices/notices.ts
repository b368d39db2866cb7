import type { FormEditLog, NoticeReceiver, NoticeRecord, NoticeValues } from '@/server/types'
import { setLongTimeout } from '../../../src/lib/timers.ts'
import { BUCKET_NAME } from '../../bucket/bucket.ts'
import {
  currentMembership,
  file,
  objects,
  oneOf,
  ownId,
  ownMembership,
  paged,
  Refusal,
  signedInUser,
  text,
} from '../../call.ts'
import type { Answers, Call } from '../../call.ts'
import { sendMessage } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { findMembership } from '../companies/world.ts'

const GONE = '公告不存在或已删除'

export interface Notice {
  id: string
  companyId: string
  values: NoticeValues
  /** The ids of the users who have got it, and of those who have opened it. */
  sentTo: Set<string>
  readBy: Set<string>
  editLogs: FormEditLog[]
  /** While it waits for its time. */
  stopWaiting?: () => void
}

export const newNotice = (id: string, companyId: string, values: NoticeValues): Notice => ({
  id,
  companyId,
  values,
  sentTo: new Set(),
  readBy: new Set(),
  editLogs: [],
})

const receiversOf = ({ values }: Notice): NoticeReceiver[] => values.jieshouren ?? []

/** What its receivers see of it in their lists. */
function wordsOf({ gonggaobiaoti: title, gonggaoneirong: value = '', neironglaiyuan }: NoticeValues) {
  const is_html = neironglaiyuan === '外部链接' ? undefined : (1 as const)
  return { title, content: [{ value, is_html }] }
}

/** To those who have not got it yet. */
export function deliver(
  world: World,
  { id, companyId, values, sentTo }: Notice,
  send_time = world.now(),
): void {
  for (const { user_id = '' } of values.jieshouren ?? []) {
    if (sentTo.has(user_id) || !findMembership(world, user_id, companyId)) continue
    sentTo.add(user_id)
    sendMessage(world, user_id, 'notice', {
      ...wordsOf(values),
      send_time,
      company_id: companyId,
      skip_id: id,
      url: '/pages/workbench/noticeDetail',
    })
  }
}

function deliverInTime(world: World, notice: Notice): void {
  notice.stopWaiting?.()
  const { dingshifasong, fasongshijian = '' } = notice.values
  const wait = dingshifasong ? new Date(fasongshijian.replaceAll('-', '/')).getTime() - world.now() : 0
  if (wait > 0) notice.stopWaiting = setLongTimeout(() => deliver(world, notice), wait)
  else deliver(world, notice)
}

/** Who has read it is the service's own knowledge, whatever a save says. */
function recordOf(notice: Notice): NoticeRecord {
  const jieshouren = receiversOf(notice).map((person) => ({
    ...person,
    read: notice.readBy.has(person.user_id ?? ''),
  }))
  return { ...notice.values, id: notice.id, jieshouren }
}

/** One of the caller's company. */
export function findNotice(call: Call, field = 'id'): Notice | undefined {
  const id = text(call, field)
  const { companyId } = currentMembership(call)
  return call.world.notices.find((held) => held.id === id && held.companyId === companyId)
}

function ownNotice(call: Call): Notice {
  const notice = findNotice(call)
  if (!notice) throw new Refusal(GONE)
  return notice
}

function readReceivers(call: Call, companyId: string): NoticeReceiver[] {
  const receivers = objects(call, 'jieshouren')
  // Whoever has left since stays among those who got it.
  const held = call.fields.id ? findNotice(call) : undefined
  const before = held ? receiversOf(held).map(({ user_id }) => user_id) : []
  for (const receiver of receivers) {
    const id = text(receiver, 'user_id')
    const isKnown = before.includes(id) || findMembership(call.world, id, companyId)
    if (!isKnown || text(receiver, 'workNo') !== text(receiver, 'user_id')) throw new Refusal('接收人不正确')
  }
  if (receivers.length === 0) throw new Refusal('请选择接收人')
  return receivers.map(({ fields }) => fields)
}

function readNotice(call: Call, companyId: string): NoticeValues {
  const optional = (name: string) => (call.fields[name] === undefined ? undefined : text(call, name))
  for (const name of ['ca_id', 'app_id', 'fqr', 'fqrid', 'faqirq']) text(call, name)
  const [gonggaobiaoti, gonggaoneirong] = [text(call, 'gonggaobiaoti'), text(call, 'gonggaoneirong')]
  if (!gonggaobiaoti || !gonggaoneirong) throw new Refusal('公告内容不完整')
  const dingshifasong = oneOf(call, 'dingshifasong', [true, undefined])
  if (dingshifasong && !call.fields.fasongshijian) throw new Refusal('请填写发送时间')
  return {
    gonggaobiaoti,
    gonggaoneirong,
    fqr: text(call, 'fqr'),
    fqrid: text(call, 'fqrid'),
    faqirq: text(call, 'faqirq'),
    gonggaofenlei: oneOf(call, 'gonggaofenlei', ['新闻', '通知', '待办事项']),
    neironglaiyuan: oneOf(call, 'neironglaiyuan', ['自定义内容', '外部链接'] as const),
    dingshifasong,
    fasongshijian: optional('fasongshijian'),
    jieshouren: readReceivers(call, companyId),
  }
}

export const noticeAnswers: Answers = {
  'POST /application/notice/list'(call) {
    const { companyId } = ownMembership(call, 'company_id')
    const keyword = call.fields.serach === undefined ? '' : text(call, 'serach')
    const found = call.world.notices.filter(
      ({ companyId: owner, values }) => owner === companyId && values.gonggaobiaoti?.includes(keyword),
    )
    return { data: paged(call, found.reverse().map(recordOf)) }
  },

  'POST /application/notice/info'(call) {
    const { id: userId } = signedInUser(call)
    const notice = call.world.notices.find(({ id }) => id === text(call, 'id'))
    // A push may come from another of the caller's companies.
    if (!notice || !findMembership(call.world, userId, notice.companyId)) throw new Refusal(GONE)
    const isReceiver = receiversOf(notice).some(({ user_id }) => user_id === userId)
    if (call.fields.read === 1 && isReceiver) notice.readBy.add(userId)
    return { data: recordOf(notice) }
  },

  'POST /application/notice/save'(call) {
    const { companyId } = currentMembership(call)
    const held = text(call, 'id') ? ownNotice(call) : undefined
    const values = readNotice(call, companyId)
    const notice = held ?? newNotice(nextId(call.world), companyId, values)
    if (!held) call.world.notices.push(notice)
    notice.values = values
    for (const { method, record } of call.world.messages)
      if (method === 'notice' && record.skip_id === notice.id) Object.assign(record, wordsOf(values))
    deliverInTime(call.world, notice)
    return { msg: '保存成功' }
  },

  'POST /application/notice/del'(call) {
    const notice = ownNotice(call)
    notice.stopWaiting?.()
    call.world.notices = call.world.notices.filter((held) => held !== notice)
    return { msg: '删除成功' }
  },

  async 'POST /api/upload/file'(call) {
    const picture = file(call, 'file')
    ownId(call)
    ownMembership(call, 'company_id')
    if (!picture.type.startsWith('image/')) throw new Refusal('只能上传图片')
    const key = `flow/notices/${nextId(call.world)}.${picture.type.slice('image/'.length)}`
    const content = Buffer.from(await picture.arrayBuffer())
    call.world.bucket.objects.set(key, { content, type: picture.type })
    // The clients put the main server's address before it. Here, pictures lie in the bucket beside that.
    return { msg: '上传成功', data: { url: `../../${BUCKET_NAME}/${key}` } }
  },
}

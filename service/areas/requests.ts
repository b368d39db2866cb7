// The three queues of a company's administrators: who wants to join, to use an application, or to get a report.
import type { AppPermissionRequest, MemberJoinRequest, ReportSubscriptionRequest } from '@/server/types'
import {
  administrator,
  oneOf,
  paged,
  Refusal,
  signedInUser,
  text,
  texts,
  type Area,
  type Call,
} from '../call.ts'
import { sendSystemMessage, tellAdministrators } from '../post.ts'
import {
  findUser,
  nextId,
  usernameOf,
  type HeldRequest,
  type JoinRequest,
  type RightRequest,
  type World,
} from '../world.ts'

const reasonLine = (reason: string) => [{ key: '申请理由', value: reason || '无', is_row: 1 } as const]

const companyName = (world: World, companyId: string) =>
  world.companies.find(({ id }) => id === companyId)?.name ?? ''

export function askToJoin(world: World, request: JoinRequest): void {
  world.joinRequests.push(request)
  tellAdministrators(world, request, {
    genre: 3,
    url: '/pages/mine/approvalDetail',
    app_name: '新成员申请',
    title: `${request.username}申请加入企业`,
    content: reasonLine(request.reason),
  })
}

const applicationName = (world: World, ca_id: string) =>
  world.applications.find((held) => held.ca_id === ca_id)?.app_name ?? ''

export function askForApplication(world: World, request: World['rightRequests'][number]): void {
  world.rightRequests.push(request)
  tellAdministrators(world, request, {
    genre: 4,
    url: '/pages/mine/applicationDetail',
    app_name: '应用权限申请',
    title: `${usernameOf(world, request.userId)}申请使用${applicationName(world, request.ca_id)}`,
    content: reasonLine(request.reason),
  })
}

export function askForReport(world: World, request: World['reportRequests'][number]): void {
  world.reportRequests.push(request)
  tellAdministrators(world, request, {
    genre: 4,
    url: '/pages/mine/reportDetail',
    app_name: '报表订阅申请',
    title: `${usernameOf(world, request.userId)}申请订阅${request.report_name}`,
    content: [{ key: '报表简介', value: request.report_intro, is_row: 1 }],
  })
}

function tellOutcome(
  world: World,
  { userId, companyId }: HeldRequest,
  title: string,
  deed: string,
  isAgreed: boolean,
) {
  sendSystemMessage(world, userId, {
    title,
    content: `您${deed}的申请${isAgreed ? '已通过' : '未通过'}。`,
    company_id: companyId,
  })
}

export function decideJoinRequest(world: World, request: JoinRequest, status: 2 | 3): void {
  const { userId, companyId } = request
  const user = findUser(world, userId)
  request.status = status
  if (status === 2) {
    world.memberships.push({ userId, companyId, role: 'member', department: '', job: '' })
    if (user) user.currentCompanyId ||= companyId
  }
  tellOutcome(world, request, '入企申请', `加入【${companyName(world, companyId)}】`, status === 2)
}

/** One kind of request, as its administrators read it. `open` is the status of those still to be decided. */
function queue<Held extends HeldRequest>(
  heldIn: (world: World) => Held[],
  open: number,
  recordOf: (world: World, held: Held) => object,
) {
  function ofCompany(call: Call): Held[] {
    const { companyId } = administrator(call)
    return heldIn(call.world)
      .filter((held) => held.companyId === companyId)
      .reverse()
  }

  return {
    list: (call: Call) => {
      const recordsOf = (requests: Held[]) => requests.map((held) => recordOf(call.world, held))
      const undecided = ofCompany(call).filter(({ status }) => status === open)
      if (call.fields.type === 'edit') return { data: recordsOf(undecided) }
      return { data: { ...paged(call, recordsOf(ofCompany(call))), audit_num: undecided.length } }
    },

    detail: (call: Call) => {
      const held = ofCompany(call).find(({ id }) => id === text(call, 'id'))
      if (!held) throw new Refusal('该申请不存在')
      return { data: recordOf(call.world, held) }
    },

    /** Those that a field names. If one of them has been decided, none is taken. */
    named: (call: Call, field: string) =>
      [...new Set(texts(call, field))].map((wanted) => {
        const held = ofCompany(call).find(({ id }) => id === wanted)
        if (held?.status !== open) throw new Refusal('该申请不存在或已处理')
        return held
      }),
  }
}

function contactOf(world: World, userId: string) {
  const { username = '', avatar, phone } = findUser(world, userId) ?? {}
  return { username, avatar, phone }
}

const joins = queue(
  (world) => world.joinRequests,
  1,
  (world, { id, status, userId, companyId, username, reason, inviter }): MemberJoinRequest => ({
    ...contactOf(world, userId),
    id,
    status,
    username,
    company: { name: companyName(world, companyId) },
    apply_reason: reason,
    inviter: inviter ? { username: inviter } : null,
  }),
)

const applications = queue(
  (world) => world.rightRequests,
  0,
  (world, { id, status, userId, ca_id, reason }): AppPermissionRequest => {
    const { username: user_name, ...contact } = contactOf(world, userId)
    return {
      ...contact,
      id,
      status,
      user_name,
      app_name: applicationName(world, ca_id),
      apply_reason: reason,
    }
  },
)

const reports = queue(
  (world) => world.reportRequests,
  0,
  (world, { id, status, userId, report_name, report_intro }): ReportSubscriptionRequest => ({
    id,
    status,
    user: contactOf(world, userId),
    info: { report_name, report_intro },
  }),
)

function decideRights<Held extends RightRequest>(
  call: Call,
  requests: Held[],
  deedOf: (held: Held) => string,
) {
  const status = oneOf(call, 'status', [100, 200])
  for (const request of requests) {
    request.status = status
    tellOutcome(call.world, request, '权限申请', deedOf(request), status === 100)
  }
  return { msg: '操作成功' }
}

export const joinRequestsArea: Area = {
  'GET /api/company/new_user': joins.list,
  'GET /api/company/audit_detail': joins.detail,

  'POST /api/company/audit'(call) {
    const [requests, status] = [joins.named(call, 'apply_id'), oneOf(call, 'status', [2, 3])]
    for (const request of requests) decideJoinRequest(call.world, request, status)
    return { msg: '操作成功' }
  },
}

export const rightRequestsArea: Area = {
  'POST /api/companyApplication/apply_app'(call) {
    const [{ world }, { id: userId, currentCompanyId: companyId }] = [call, signedInUser(call)]
    const [appId, reason] = [text(call, 'app_id'), text(call, 'apply_reason')]
    const ca_id = world.applications.find(
      (held) => held.app_id === appId && held.companyId === companyId,
    )?.ca_id
    if (!ca_id) throw new Refusal('应用不存在')
    if (reason.length > 100) throw new Refusal('申请理由不能超过100字')
    if (
      world.rightRequests.some((held) => held.userId === userId && held.ca_id === ca_id && held.status === 0)
    )
      throw new Refusal('您已申请过该应用，请等待审批')
    askForApplication(world, { id: nextId(world), userId, companyId, ca_id, reason, status: 0 })
    return { msg: '提交成功' }
  },

  'GET /api/companyApplication/apply_list': applications.list,
  'GET /api/companyApplication/apply_detail': applications.detail,
  'POST /api/companyApplication/audit_app': (call) =>
    decideRights(
      call,
      applications.named(call, 'ids'),
      ({ ca_id }) => `使用【${applicationName(call.world, ca_id)}】`,
    ),

  'GET /api/subscribe/audit_list': reports.list,
  'GET /api/subscribe/audit_detail': reports.detail,
  'POST /api/subscribe/audit': (call) =>
    decideRights(call, reports.named(call, 'ids'), ({ report_name }) => `订阅【${report_name}】`),
}

import type { CompanyRecord } from '@/server/records'
import {
  administrator,
  oneOf,
  ownMembership,
  paged,
  Refusal,
  signedInUser,
  text,
  texts,
  type Area,
} from '../call.ts'
import { sendMessage, sendSystemMessage } from '../post.ts'
import { companyRecord } from '../records.ts'
import { administratorsOf, findMembership, nextId, type JoinRequest, type World } from '../world.ts'
import { unreadCount } from './messages.ts'

function joinStatus(world: World, userId: string, companyId: string): CompanyRecord['status'] {
  if (findMembership(world, userId, companyId)) return 2
  const open = world.joinRequests.filter(({ status }) => status === 1)
  return open.some((request) => request.userId === userId && request.companyId === companyId) ? 1 : 0
}

/** Keeps the request, and makes it a to-do of each of the company's administrators. */
export function askToJoin(world: World, request: JoinRequest): void {
  world.joinRequests.push(request)
  for (const { userId } of administratorsOf(world, request.companyId)) {
    sendMessage(world, userId, 'backlog', {
      company_id: request.companyId,
      genre: 3,
      skip_id: request.id,
      url: '/pages/mine/approvalDetail',
      icon: 'user',
      app_name: '新成员申请',
      title: `${request.username}申请加入企业`,
      content: [{ key: '申请理由', value: request.reason || '无', is_row: 1 }],
    })
  }
}

export function decideJoinRequest(world: World, request: JoinRequest, status: 2 | 3): void {
  const { userId, companyId } = request
  const user = world.users.find(({ id }) => id === userId)
  request.status = status
  if (status === 2) {
    world.memberships.push({ userId, companyId, role: 'member', department: '', job: '' })
    if (user) user.currentCompanyId ||= companyId
  }
  const name = world.companies.find(({ id }) => id === companyId)?.name ?? ''
  sendSystemMessage(world, userId, {
    title: '入企申请',
    content: `您加入【${name}】的申请${status === 2 ? '已通过' : '未通过'}。`,
    company_id: companyId,
  })
}

export const companiesArea: Area = {
  'GET /api/company/lists'(call) {
    const user = signedInUser(call)
    const keyword = text(call, 'keyword')
    const found = call.world.companies
      .filter(({ name }) => name.includes(keyword))
      .map((company) => ({ ...companyRecord(company), status: joinStatus(call.world, user.id, company.id) }))
    return { data: paged(call, found) }
  },

  'GET /api/user/company'(call) {
    const user = signedInUser(call)
    const own = call.world.companies.filter(({ id }) => findMembership(call.world, user.id, id))
    const data = own.map((company) => ({
      ...companyRecord(company),
      is_default: company.id === user.currentCompanyId,
      unread_num: unreadCount(call.world, user.id, company.id),
    }))
    return { data }
  },

  'POST /api/company/switch'(call) {
    signedInUser(call).currentCompanyId = ownMembership(call).companyId
    return { msg: '切换成功' }
  },

  'POST /api/company/quit'(call) {
    const [{ world }, user, leaving] = [call, signedInUser(call), ownMembership(call)]
    const others = world.memberships.filter((held) => held !== leaving)
    const hasMembers = others.some(({ companyId }) => companyId === leaving.companyId)
    if (leaving.role === 'master' && hasMembers) throw new Refusal('企业内还有其他成员，主管理员不能退出')
    world.memberships = others
    if (!hasMembers) world.companies = world.companies.filter(({ id }) => id !== leaving.companyId)
    if (user.currentCompanyId === leaving.companyId) {
      const next = world.picksNextCompany
        ? others.filter(({ userId }) => userId === user.id).at(-1)
        : undefined
      user.currentCompanyId = next?.companyId ?? ''
    }
    return { msg: '退出成功' }
  },

  'POST /api/company/apply'(call) {
    const [{ world }, user] = [call, signedInUser(call)]
    const companyId = oneOf(
      call,
      'cid',
      world.companies.map(({ id }) => id),
    )
    const [username, reason] = [text(call, 'username'), text(call, 'apply_reason')]
    if (!username) throw new Refusal('姓名不能为空')
    const status = joinStatus(world, user.id, companyId)
    if (status) throw new Refusal(status === 2 ? '您已是该企业的成员' : '您已提交过申请，请等待审批')
    askToJoin(world, { id: nextId(world), userId: user.id, companyId, username, reason, status: 1 })
    return { msg: '申请已提交' }
  },

  'POST /api/company/audit'(call) {
    const { companyId } = administrator(call)
    const status = oneOf(call, 'status', [2, 3])
    const requests = [...new Set(texts(call, 'apply_id'))].map((id) => {
      const request = call.world.joinRequests.find((held) => held.id === id && held.companyId === companyId)
      if (request?.status !== 1) throw new Refusal('该申请不存在或已处理')
      return request
    })
    for (const request of requests) decideJoinRequest(call.world, request, status)
    return { msg: '操作成功' }
  },
}

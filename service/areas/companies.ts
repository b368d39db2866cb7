import type { CompanyRecord } from '@/server/records'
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
import { companyRecord } from '../records.ts'
import { findMembership, type JoinRequest, type Membership, type World } from '../world.ts'

function joinStatus(world: World, userId: string, companyId: string): CompanyRecord['status'] {
  if (findMembership(world, userId, companyId)) return 2
  const open = world.joinRequests.filter(({ status }) => status === 1)
  return open.some((request) => request.userId === userId && request.companyId === companyId) ? 1 : 0
}

function admit(world: World, { userId, companyId }: JoinRequest): void {
  world.memberships.push({ userId, companyId, role: 'member', department: '', job: '' })
  const user = world.users.find(({ id }) => id === userId)
  if (user) user.currentCompanyId ||= companyId
}

function ownMembership(call: Call): Membership {
  const membership = findMembership(call.world, signedInUser(call).id, text(call, 'cid'))
  if (!membership) throw new Refusal('您不是该企业的成员')
  return membership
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

  'POST /api/company/audit'(call) {
    const { companyId } = administrator(call)
    const status = oneOf(call, 'status', [2, 3])
    const requests = [...new Set(texts(call, 'apply_id'))].map((id) => {
      const request = call.world.joinRequests.find((held) => held.id === id && held.companyId === companyId)
      if (request?.status !== 1) throw new Refusal('该申请不存在或已处理')
      return request
    })
    for (const request of requests) {
      request.status = status
      if (status === 2) admit(call.world, request)
    }
    return { msg: '操作成功' }
  },
}

import type { CompanyRecord } from '@/server/records'
import { administrator, oneOf, paged, Refusal, signedInUser, text, texts, type Area } from '../call.ts'
import { companyRecord } from '../records.ts'
import { findMembership, type JoinRequest, type World } from '../world.ts'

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

export const companiesArea: Area = {
  'GET /api/company/lists'(call) {
    const user = signedInUser(call)
    const keyword = text(call, 'keyword')
    const found = call.world.companies
      .filter(({ name }) => name.includes(keyword))
      .map((company) => ({ ...companyRecord(company), status: joinStatus(call.world, user.id, company.id) }))
    return { data: paged(call, found) }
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

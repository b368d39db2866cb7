import { oneOf, ownMembership, paged, Refusal, signedInUser, text, type Answers } from '../../call.ts'
import { unreadCount } from '../messages/messages.ts'
import { apply, joinStatus } from './joinRequests.ts'
import { leaveCompany } from './leaveCompany.ts'
import { companyRecord, findMembership, membersOf } from './world.ts'

export const companyAnswers: Answers = {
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
    const { world } = call
    const leaving = ownMembership(call)
    if (leaving.isMaster && membersOf(world, leaving.companyId).length > 1)
      throw new Refusal('企业内还有其他成员，主管理员不能退出')
    leaveCompany(world, leaving)
    return { msg: '退出成功' }
  },

  'POST /api/company/apply'(call) {
    const { world } = call
    const user = signedInUser(call)
    const companyId = oneOf(
      call,
      'cid',
      world.companies.map(({ id }) => id),
    )
    const [username, reason] = [text(call, 'username'), text(call, 'apply_reason')]
    apply(world, { userId: user.id, companyId, username, reason })
    return { msg: '申请已提交' }
  },
}

import type { CompanyRecord, MemberJoinRequest } from '@/server/types'
import { oneOf, Refusal, type Answers } from '../../call.ts'
import { tellAdministrators } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { findUser } from '../accounts/world.ts'
import { contactOf, queue, reasonLine, tellOutcome } from './requestQueue.ts'
import { companyName, findMembership, newMember, type JoinRequest } from './world.ts'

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

export function joinStatus(world: World, userId: string, companyId: string): CompanyRecord['status'] {
  if (findMembership(world, userId, companyId)) return 2
  const open = world.joinRequests.filter(({ status }) => status === 1)
  return open.some((request) => request.userId === userId && request.companyId === companyId) ? 1 : 0
}

/** Somebody's own wish to join. */
export function apply(world: World, wish: Omit<JoinRequest, 'id' | 'status'>): void {
  if (!wish.username) throw new Refusal('姓名不能为空')
  const status = joinStatus(world, wish.userId, wish.companyId)
  if (status) throw new Refusal(status === 2 ? '您已是该企业的成员' : '您已提交过申请，请等待审批')
  askToJoin(world, { ...wish, id: nextId(world), status: 1 })
}

export function decideJoinRequest(world: World, request: JoinRequest, status: 2 | 3): void {
  const { userId, companyId } = request
  const user = findUser(world, userId)
  request.status = status
  if (status === 2) {
    world.memberships.push(newMember(userId, companyId))
    if (user) user.currentCompanyId ||= companyId
  }
  tellOutcome(world, request, '入企申请', `加入【${companyName(world, companyId)}】`, status === 2)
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
    inviter: inviter ? { username: inviter } : undefined,
  }),
)

export const joinRequestAnswers: Answers = {
  'GET /api/company/new_user': joins.list,
  'GET /api/company/audit_detail': joins.detail,

  'POST /api/company/audit'(call) {
    const requests = joins.named(call, 'apply_id')
    const status = oneOf(call, 'status', [2, 3])
    for (const request of requests) decideJoinRequest(call.world, request, status)
    return { msg: '操作成功' }
  },
}

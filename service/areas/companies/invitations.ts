// Whoever opens an invitation's link may ask to join, signed in or not.
import { randomUUID } from 'node:crypto'
import type { InviteInfo, InviteMessage } from '@/server/types'
import { currentMembership, oneOf, Refusal, text, type Answers, type Call } from '../../call.ts'
import { phoneOf, spendSmsCode } from '../accounts/signIn.ts'
import { findUserByPhone, usernameOf } from '../accounts/world.ts'
import { apply } from './joinRequests.ts'
import { companyName, type Membership } from './world.ts'

function inviterOf(call: Call, field: string): Membership {
  const inviter = call.world.invitations.get(text(call, field))
  if (!inviter || !call.world.memberships.includes(inviter)) throw new Refusal('邀请已失效')
  return inviter
}

export const invitationAnswers: Answers = {
  'GET /api/user/invite'(call) {
    const { world, origin } = call
    const inviter = currentMembership(call)
    const code = randomUUID()
    world.invitations.set(code, inviter)
    const link = `${origin}/#/pages/mine/invitation?code=${code}`
    const title = `${usernameOf(world, inviter.userId)}邀请你加入${companyName(world, inviter.companyId)}`
    return { data: { title, link, content: `${title}，请点击链接申请：${link}` } satisfies InviteMessage }
  },

  'GET /api/invite/info'(call) {
    const { userId, companyId } = inviterOf(call, 'code')
    const data: InviteInfo = {
      company: { name: companyName(call.world, companyId) },
      inviter: { username: usernameOf(call.world, userId) },
    }
    return { data }
  },

  'POST /api/invite/register'(call) {
    const { world } = call
    const { userId, companyId } = inviterOf(call, 'invite_code')
    const phone = phoneOf(call)
    const [username, reason] = [text(call, 'username').trim(), text(call, 'reason')]
    oneOf(call, 'type', [2])
    const user = findUserByPhone(world, phone)
    if (!user) throw new Refusal('该手机号尚未注册')
    spendSmsCode(world, phone, text(call, 'code'))
    apply(world, { userId: user.id, companyId, username, reason, inviter: usernameOf(world, userId) })
    return { msg: '申请已提交' }
  },
}

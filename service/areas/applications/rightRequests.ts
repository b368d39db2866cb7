// Members ask for an application that is open to the administrators only.
import type { AppPermissionRequest } from '@/server/types'
import { Refusal, signedInUser, text, type Answers } from '../../call.ts'
import { tellAdministrators } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import { contactOf, decideRights, queue, reasonLine } from '../companies/requestQueue.ts'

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

const requests = queue(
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

export const rightRequestAnswers: Answers = {
  'POST /api/companyApplication/apply_app'(call) {
    const { world } = call
    const { id: userId, currentCompanyId: companyId } = signedInUser(call)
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

  'GET /api/companyApplication/apply_list': requests.list,
  'GET /api/companyApplication/apply_detail': requests.detail,
  'POST /api/companyApplication/audit_app': (call) =>
    decideRights(
      call,
      requests.named(call, 'ids'),
      ({ ca_id }) => `使用【${applicationName(call.world, ca_id)}】`,
    ),
}

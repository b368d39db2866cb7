import type { ApplicationEntry, FlowCounts } from '@/server/records'
import { oneOf, Refusal, signedInUser, text, type Area } from '../call.ts'
import { sendMessage } from '../post.ts'
import {
  administratorsOf,
  findMembership,
  nextId,
  type Application,
  type User,
  type World,
} from '../world.ts'
import { messagesOf } from './messages.ts'

function entryFor(
  world: World,
  user: User,
  { companyId, isRestricted, form, ...entry }: Application,
): ApplicationEntry {
  const isAdministrator = findMembership(world, user.id, companyId)?.role !== 'member'
  return { ...entry, author_status: !isRestricted || isAdministrator }
}

export const applicationsArea: Area = {
  'POST /api/companyApplication/companyApp'(call) {
    const [{ world }, user] = [call, signedInUser(call)]
    oneOf(call, 'uid', [user.id])
    const companyId = oneOf(call, 'company_id', [user.currentCompanyId])
    const app_common = world.commonApplications
      .filter((common) => common.userId === user.id && common.companyId === companyId)
      .map(({ id, ca_id }) => {
        const application = world.applications.find((held) => held.ca_id === ca_id)
        return application ? { ...entryFor(world, user, application), common_id: id } : null
      })
    return { data: { app_common } }
  },

  'POST /api/companyApplication/delCommon'(call) {
    const [{ world }, user, id] = [call, signedInUser(call), text(call, 'common_id')]
    const common = world.commonApplications.find((held) => held.id === id && held.userId === user.id)
    if (!common) throw new Refusal('该常用应用不存在')
    world.commonApplications = world.commonApplications.filter((held) => held !== common)
    return { msg: '已取消常用' }
  },

  'POST /api/companyApplication/apply_app'(call) {
    const [{ world }, user] = [call, signedInUser(call)]
    const [appId, reason, company_id] = [
      text(call, 'app_id'),
      text(call, 'apply_reason'),
      user.currentCompanyId,
    ]
    const application = world.applications.find(
      (held) => held.app_id === appId && held.companyId === company_id,
    )
    if (!application) throw new Refusal('应用不存在')
    if (reason.length > 100) throw new Refusal('申请理由不能超过100字')
    if (world.rightRequests.some((held) => held.userId === user.id && held.ca_id === application.ca_id))
      throw new Refusal('您已申请过该应用，请等待审批')

    const id = nextId(world)
    world.rightRequests.push({ id, userId: user.id, ca_id: application.ca_id, reason })
    for (const { userId } of administratorsOf(world, company_id)) {
      sendMessage(world, userId, 'backlog', {
        company_id,
        genre: 4,
        skip_id: id,
        url: '/pages/mine/applicationDetail',
        icon: 'user',
        app_name: '应用权限申请',
        title: `${user.username}申请使用${application.app_name}`,
        content: [{ key: '申请理由', value: reason || '无', is_row: 1 }],
      })
    }
    return { msg: '提交成功' }
  },

  'GET /api/myFlow/lists'(call) {
    const user = signedInUser(call)
    const todos = messagesOf(call.world, user.id, user.currentCompanyId, 'backlog')
    const countOf = (wanted: number) => todos.filter(({ genre }) => genre === wanted).length
    const sent = call.world.messages.filter(
      ({ record }) => record.company_id === user.currentCompanyId && record.name === user.username,
    )
    const apply = new Set(sent.map(({ record }) => record.run_flow_id)).size
    return { data: { apply, approve: countOf(1), send: countOf(2) } satisfies FlowCounts }
  },
}

// The queues of a company's administrators: who wants to join, to use an application, or to get a report.
import { administrator, oneOf, paged, Refusal, text, texts, type Call } from '../../call.ts'
import { sendSystemMessage, settleRequest } from '../../post.ts'
import type { World } from '../../world.ts'
import { findUser } from '../accounts/world.ts'
import type { HeldRequest, RightRequest } from './world.ts'

export const reasonLine = (reason: string) => [{ key: '申请理由', value: reason || '无', is_row: 1 } as const]

export function contactOf(world: World, userId: string) {
  const { username = '', avatar, phone } = findUser(world, userId) ?? {}
  return { username, avatar, phone }
}

/** Whoever has asked hears of it, and it is no to-do any more. */
export function tellOutcome(
  world: World,
  request: HeldRequest,
  title: string,
  deed: string,
  isAgreed: boolean,
) {
  settleRequest(world, request)
  sendSystemMessage(world, request.userId, {
    title,
    content: `您${deed}的申请${isAgreed ? '已通过' : '未通过'}。`,
    company_id: request.companyId,
  })
}

/** One kind of request, as its administrators read it. `open` is the status of those still to be decided. */
export function queue<Held extends HeldRequest>(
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

export function decideRights<Held extends RightRequest>(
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

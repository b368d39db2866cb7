import type { MessageGroup } from '@/server/types'
import {
  oneOf,
  ownMembership,
  objects,
  Refusal,
  signedInUser,
  text,
  wholeNumber,
  type Area,
  type Call,
} from '../call.ts'

function ownGroup(call: Call): MessageGroup {
  const group = signedInUser(call).messageGroups.find((held) => held.id === text(call, 'id'))
  if (!group) throw new Refusal('应用不存在')
  return group
}

export const homeArea: Area = {
  'GET /api/app/index': (call) => ({ data: signedInUser(call).messageGroups }),

  'POST /api/app/setting'(call) {
    const settings = {
      is_show: oneOf(call, 'is_show', [0, 1]),
      is_rotation: oneOf(call, 'is_rotation', [0, 1]),
    }
    Object.assign(ownGroup(call), settings)
    return {}
  },

  'POST /api/app/sort'(call) {
    const user = signedInUser(call)
    const sorted = objects(call, 'param')
      .sort((a, b) => wholeNumber(a, 'sort', 0) - wholeNumber(b, 'sort', 0))
      .map(ownGroup)
    user.messageGroups = [...new Set([...sorted, ...user.messageGroups])]
    return {}
  },

  'GET /api/banner/index'(call) {
    signedInUser(call)
    return { data: call.world.banners }
  },

  'GET /api/study/home'(call) {
    signedInUser(call)
    oneOf(call, 'category', ['STUDY'])
    return { data: { list: call.world.videos } }
  },

  'POST /api/depart/sync'(call) {
    oneOf(call, 'action', ['pull'])
    const { companyId } = ownMembership(call, 'company_id')
    const members = call.world.memberships.filter((held) => held.companyId === companyId && held.department)
    const names = [...new Set(members.map(({ department }) => department))]
    return {
      data: names.map((_, index) => ({ id: `${companyId}0${index}`, did: `ding-${companyId}0${index}` })),
    }
  },
}

// The kinds of messages, as each user has arranged them on the home tab.
import type { MessageGroup } from '@/server/types'
import {
  objects,
  oneOf,
  Refusal,
  signedInUser,
  text,
  wholeNumber,
  type Answers,
  type Call,
} from '../../call.ts'

function newGroups(): MessageGroup[] {
  const groups = [
    ['backlog', '待办事项'],
    ['project', '项目消息'],
    ['material', '资料'],
    ['notice', '公告'],
    ['report', '报表'],
    ['warning', '预警'],
  ] as const
  return groups.map(([type, name], index) => ({
    id: String(index + 1),
    type,
    name,
    icon: `icon-${type}`,
    is_show: 1,
    is_rotation: 1,
  }))
}

function ownGroups(call: Call): MessageGroup[] {
  const { messageGroups } = call.world
  const { id } = signedInUser(call)
  const groups = messageGroups.get(id) ?? newGroups()
  messageGroups.set(id, groups)
  return groups
}

function ownGroup(call: Call): MessageGroup {
  const group = ownGroups(call).find((held) => held.id === text(call, 'id'))
  if (!group) throw new Refusal('应用不存在')
  return group
}

export const groupAnswers: Answers = {
  'GET /api/app/index': (call) => ({ data: ownGroups(call) }),

  'POST /api/app/setting'(call) {
    const settings = {
      is_show: oneOf(call, 'is_show', [0, 1]),
      is_rotation: oneOf(call, 'is_rotation', [0, 1]),
    }
    Object.assign(ownGroup(call), settings)
    return {}
  },

  'POST /api/app/sort'(call) {
    const sorted = objects(call, 'param')
      .sort((a, b) => wholeNumber(a, 'sort', 0) - wholeNumber(b, 'sort', 0))
      .map(ownGroup)
    const groups = [...new Set([...sorted, ...ownGroups(call)])]
    call.world.messageGroups.set(signedInUser(call).id, groups)
    return {}
  },
}

// Who works for a project, and who may see it.
import type { ProjectAuthorityForm, ProjectMember } from '@/server/types'
import { administrator, objects, oneOf, Refusal, text, type Area, type Call } from '../../call.ts'
import { DEMO_PEOPLE, PROJECT_ROLES, ROLES } from '../../people.ts'
import { nextId } from '../../world.ts'
import { findMembership } from '../companies/world.ts'
import { tabDataMapping } from '../../../src/features/projects/tabDataMapping.ts'
import { projectOf } from '../projects/world.ts'

declare module '../../world.ts' {
  interface World {
    projectStaff: ProjectMember[]
  }
}

const IS_IN_TABLE: Record<string, (member: ProjectMember) => boolean> = {
  1: ({ staff_type }) => staff_type === 1,
  2: ({ staff_type }) => staff_type === 2,
  3: ({ staff_status }) => staff_status === 1,
  4: ({ staff_status }) => staff_status === 2,
}

/** Of a project of the caller's company. */
function memberNamed(call: Call): ProjectMember {
  const member = call.world.projectStaff.find(({ id }) => id === text(call, 'id'))
  if (!member) throw new Refusal('该人员不存在')
  projectOf({ ...call, fields: { project_sn: member.project_sn } })
  return member
}

function readMember(call: Call): Omit<ProjectMember, 'id'> {
  const role_id = oneOf(call, 'role_id', Object.values(PROJECT_ROLES))
  const [username, phone] = [text(call, 'username').trim(), text(call, 'phone').trim()]
  if (!username || !phone) throw new Refusal('姓名和联系电话不能为空')
  return {
    username,
    phone,
    role_id,
    project_sn: projectOf(call).sn,
    user_id: text(call, 'user_id'),
    role_name: text(call, 'role_name'),
    staff_type: oneOf(call, 'staff_type', [1, 2]),
    staff_status: oneOf(call, 'staff_status', [1, 2]),
    sex: oneOf(call, 'sex', [0, 1, 2]),
    birth: text(call, 'birth'),
    idcard: text(call, 'idcard'),
  }
}

/** Every list holds people and roles that exist. Whatever else an entry has, it keeps. */
function readVisibility(call: Call, lists: string[]): object {
  const { companyId } = administrator(call)
  const roles: string[] = [...Object.values(ROLES), ...Object.values(PROJECT_ROLES)]
  for (const list of lists) {
    const ids = objects(call, list).flatMap(({ fields }) => Object.keys(fields))
    const isKnown = (id: string) =>
      list === 'visible_person' ? findMembership(call.world, id, companyId) : roles.includes(id)
    if (!ids.every(isKnown)) throw new Refusal('人员或角色不存在')
  }
  return call.fields
}

export const staff = {
  world: () => ({ projectStaff: [] }),

  seed(world) {
    const { projectHead, foreman, clerk, surveyor } = DEMO_PEOPLE
    const roles = [
      [projectHead, '项目经理'],
      [foreman, '施工员'],
      [clerk, '资料员'],
      [surveyor, '技术负责人'],
    ] as const
    for (const { sn: project_sn } of world.projects.slice(0, 1)) {
      for (const [{ id: user_id, username, phone }, role_name] of roles) {
        world.projectStaff.push({
          id: nextId(world),
          user_id,
          project_sn,
          username,
          phone,
          role_id: PROJECT_ROLES[role_name],
          role_name,
          staff_type: 1,
          staff_status: user_id === surveyor.id ? 2 : 1,
          sex: 0,
          birth: '',
          idcard: '',
        })
      }
    }
  },

  answers: {
    api: {
      'GET /api/project_user/index'(call) {
        const { sn } = projectOf(call)
        const isInTable = IS_IN_TABLE[text(call, 'table_type')]
        if (!isInTable) throw new Refusal('参数 table_type 不正确')
        const keyword = call.fields.keyword === undefined ? '' : text(call, 'keyword')
        const found = call.world.projectStaff.filter(
          (member) => member.project_sn === sn && isInTable(member) && member.role_name.includes(keyword),
        )
        return { data: found }
      },

      'GET /api/project_user/info': (call) => ({ data: memberNamed(call) }),

      'POST /api/project_user/store'(call) {
        const { world } = call
        const content = readMember(call)
        if (text(call, 'id')) Object.assign(memberNamed(call), content)
        else world.projectStaff.push({ id: nextId(world), ...content })
        return { msg: '保存成功' }
      },

      'POST /api/project_user/del'(call) {
        const member = memberNamed(call)
        call.world.projectStaff = call.world.projectStaff.filter((held) => held !== member)
        return { msg: '删除成功' }
      },

      'GET /api/project_authority/index'(call) {
        const { companyId } = administrator(call)
        const data = {
          describe: {
            project: '这里的人员和角色可以看到企业的全部项目。管理员始终可以看到。',
            tab: '这里的人员和角色可以看到项目概览中对应的页签。',
          },
          config: Object.entries(tabDataMapping).map(([key, title]) => ({ key, title })),
          content: call.world.projectAuthorities.find((held) => held.companyId === companyId),
        } as ProjectAuthorityForm
        return { data }
      },

      'POST /api/project_authority/save'(call) {
        const { companyId } = administrator(call)
        const tab = objects(call, 'tab').map((entry) => {
          oneOf(entry, 'authority_type', Object.keys(tabDataMapping))
          return readVisibility(entry, ['visible_person', 'visible_project', 'visible_role'])
        })
        const held = call.world.projectAuthorities.find((authority) => authority.companyId === companyId)
        const kinds = held?.project.flatMap(({ project_type = 'all' }) => project_type) ?? []
        const project = objects(call, 'project').map((entry) => {
          oneOf(entry, 'project_type', ['all', ...kinds])
          return readVisibility(entry, ['visible_person', 'visible_role'])
        })
        Object.assign(held ?? {}, { tab, project })
        return { msg: '保存成功' }
      },
    },
  },
} satisfies Area

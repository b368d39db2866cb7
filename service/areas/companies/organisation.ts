// The departments of a company, and who stands where. Only its administrators change them.
import type { MemberDetail, OrgDepartment, OrgMember } from '@/server/types'
import {
  administrator,
  currentMembership,
  Refusal,
  text,
  texts,
  type Answers,
  type Call,
} from '../../call.ts'
import { JOBS, ROLES } from '../../people.ts'
import { nextId, type World } from '../../world.ts'
import { findUser, usernameOf } from '../accounts/world.ts'
import { joinGroup } from '../attendance/settings.ts'
import { leaveCompany } from './leaveCompany.ts'
import {
  administratorsOf,
  departmentOf,
  departmentsOf,
  findMembership,
  jobsOf,
  membersOf,
  rolesOf,
  type Department,
  type Membership,
} from './world.ts'

const isAt =
  (parentId = '') =>
  (department: Department) =>
    (department.parentId ?? '') === parentId

/** It and all that stand below it. */
function branchOf(world: World, department: Department): Department[] {
  const below = world.departments.filter(({ parentId }) => parentId === department.id)
  return [department, ...below.flatMap((held) => branchOf(world, held))]
}

function departmentRecord(world: World, department: Department): OrgDepartment {
  const ids = branchOf(world, department).map(({ id }) => id)
  const people = membersOf(world, department.companyId).filter(({ departmentId = '' }) =>
    ids.includes(departmentId),
  )
  return {
    id: department.id,
    depart_name: department.name,
    parent_id: department.parentId ?? '',
    user_num: people.length,
  }
}

function memberRecord(world: World, membership: Membership): OrgMember {
  const { id = '', username = '', avatar, phone } = findUser(world, membership.userId) ?? {}
  const is_master = membership.isMaster ? 1 : 0
  return { id, username, avatar, phone, is_master, role: rolesOf(membership), job: jobsOf(membership) }
}

function departmentNamed(call: Call, field: string, { companyId }: Membership): Department {
  const wanted = text(call, field)
  const department = departmentsOf(call.world, companyId).find(({ id }) => id === wanted)
  if (!department) throw new Refusal('部门不存在')
  return department
}

function memberNamed({ world }: Call, userId: string, { companyId }: Membership): Membership {
  const membership = findMembership(world, userId, companyId)
  if (!membership) throw new Refusal('该人员不在企业中')
  return membership
}

/** Those of the company's, or nothing is changed. */
function known(call: Call, field: string, table: Record<string, string>): string[] {
  const ids = [...new Set(texts(call, field))]
  if (!ids.every((id) => Object.values(table).includes(id))) throw new Refusal(`参数 ${field} 不正确`)
  return ids
}

/** The departments right below the one that `parent_id` names, or below the company. */
function departmentsBelow(call: Call): OrgDepartment[] {
  const own = currentMembership(call)
  const parentId = call.fields.parent_id ? departmentNamed(call, 'parent_id', own).id : ''
  const departments = departmentsOf(call.world, own.companyId).filter(isAt(parentId))
  return departments.map((department) => departmentRecord(call.world, department))
}

export const organisationAnswers: Answers = {
  'GET /api/depart/level'(call) {
    const { world, fields } = call
    const keyword = text(call, 'keyword')
    const people = membersOf(world, currentMembership(call).companyId).filter(
      ({ userId, departmentId = '' }) =>
        keyword ? usernameOf(world, userId).includes(keyword) : departmentId === (fields.parent_id ?? ''),
    )
    return {
      data: {
        depart_list: keyword ? [] : departmentsBelow(call),
        user_list: people.map((member) => memberRecord(world, member)),
      },
    }
  },

  'GET /api/depart/lists': (call) => ({ data: departmentsBelow(call) }),

  'GET /api/depart/getAdminInfo'(call) {
    const administrators = administratorsOf(call.world, currentMembership(call).companyId)
    return { data: administrators.map((member) => memberRecord(call.world, member)) }
  },

  'POST /api/depart/store'(call) {
    const { world } = call
    const own = administrator(call)
    const name = text(call, 'depart_name').trim()
    if (!name) throw new Refusal('部门名称不能为空')
    const parentId = text(call, 'parent_id') ? departmentNamed(call, 'parent_id', own).id : undefined
    const held = text(call, 'depart_id') ? departmentNamed(call, 'depart_id', own) : undefined
    if (held && branchOf(world, held).some(({ id }) => id === parentId))
      throw new Refusal('上级部门不能是本部门或其下级部门')
    const isTaken = departmentsOf(world, own.companyId)
      .filter(isAt(parentId))
      .some((other) => other !== held && other.name === name)
    if (isTaken) throw new Refusal('已有同名的部门')

    const department = held ?? { id: nextId(world), companyId: own.companyId, name }
    if (!held) world.departments.push(department)
    Object.assign(department, { name, parentId })
    return { msg: '保存成功', data: departmentRecord(world, department) }
  },

  'POST /api/depart/del'(call) {
    const { world } = call
    const department = departmentNamed(call, 'depart_id', administrator(call))
    const isEmpty = branchOf(world, department).length === 1
    if (!isEmpty || world.memberships.some(({ departmentId }) => departmentId === department.id))
      throw new Refusal('部门内还有下级部门或人员，不能删除')
    world.departments = world.departments.filter((held) => held !== department)
    return { msg: '删除成功' }
  },

  'POST /api/depart/add_user'(call) {
    const own = administrator(call)
    const department = departmentNamed(call, 'depart_id', own)
    const members = texts(call, 'user_ids').map((id) => memberNamed(call, id, own))
    for (const member of members.filter(({ departmentId }) => departmentId !== department.id)) {
      member.departmentId = department.id
      joinGroup(call.world, member)
    }
    return { msg: '添加成功' }
  },

  'POST /custom/depart/remove_user'(call) {
    const own = administrator(call)
    const wanted = text(call, 'depart_id')
    const members = texts(call, 'user_ids').map((id) => memberNamed(call, id, own))
    if (!wanted || members.some(({ departmentId }) => departmentId !== wanted))
      throw new Refusal('该人员不在此部门中')
    for (const member of members) member.departmentId = undefined
    return { msg: '移除成功' }
  },

  'POST /custom/depart/edit_user'(call) {
    const member = memberNamed(call, text(call, 'user_id'), administrator(call))
    const [roleIds, jobIds] = [known(call, 'role_ids', ROLES), known(call, 'job_ids', JOBS)]
    Object.assign(member, { roleIds, jobIds })
    return { msg: '保存成功' }
  },

  'GET /custom/role/list'(call) {
    currentMembership(call)
    const role = Object.entries(ROLES).map(([role_name, id]) => ({ id, role_name }))
    return {
      data: [
        { group_name: '系统角色', role: role.slice(0, 1) },
        { group_name: '企业角色', role: role.slice(1) },
      ],
    }
  },

  'GET /custom/job/lists'(call) {
    currentMembership(call)
    return { data: Object.entries(JOBS).map(([job_name, id]) => ({ id, job_name })) }
  },

  'GET /api/user/detail'(call) {
    const { world } = call
    const own = currentMembership(call)
    const member = memberNamed(call, text(call, 'user_id'), own)
    const { is_master, ...record } = memberRecord(world, member)
    const data: MemberDetail = {
      ...record,
      company: world.companies.find(({ id }) => id === own.companyId),
      depart: { depart_name: departmentOf(world, member)?.name ?? '' },
    }
    return { data }
  },

  'POST /api/company/del_user'(call) {
    const own = administrator(call)
    const member = memberNamed(call, text(call, 'user_id'), own)
    if (member === own) throw new Refusal('不能移除自己')
    if (member.isMaster) throw new Refusal('不能移除主管理员')
    leaveCompany(call.world, member)
    return { msg: '移除成功' }
  },
}

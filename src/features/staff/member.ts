// The fields of somebody on a project's staff, as they are filled in and as they are read.
import type { IdCard, ListedMember, ProjectMember } from '@/server'
import { GENDERS } from '@/widgets'

export const STATUSES = [
  { name: '在职人员', value: 1 },
  { name: '离职人员', value: 2 },
] as const
export const TYPES = [
  { name: '正式员工', value: 1 },
  { name: '临聘员工', value: 2 },
] as const

const nameOf = (options: readonly { name: string; value: number }[], chosen: number) =>
  options.find(({ value }) => value === chosen)?.name

/** The entries of a list may have only one of the two names. */
export const listedName = ({ name, username }: ListedMember) => name || username || ''

export const newMember = (project_sn: string): ProjectMember => ({
  id: '',
  user_id: '',
  project_sn,
  username: '',
  phone: '',
  role_id: '',
  role_name: '',
  staff_type: 1,
  staff_status: 1,
  level: '',
  sex: 0,
  birth: '',
  idcard: '',
})

/** What an ID photo told, as far as it could be read. */
export function fromIdCard({ username, sex, birth, id_card }: IdCard): Partial<ProjectMember> {
  return {
    ...(username && { username }),
    ...(sex && { sex: sex === '男' ? 1 : 2 }),
    ...(birth && { birth }),
    ...(id_card && { idcard: id_card }),
  }
}

export const textsOf = (member: ProjectMember) => ({
  姓名: member.username,
  电话: member.phone,
  身份证号码: member.idcard,
  性别: nameOf(GENDERS, member.sex),
  出生日期: member.birth,
  角色: member.role_name,
  员工状态: nameOf(STATUSES, member.staff_status),
  员工类型: nameOf(TYPES, member.staff_type),
})

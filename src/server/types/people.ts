// A company's departments and members.
import type { Flag } from './common'

export interface OrgDepartment {
  id: string
  depart_name: string
  /** Empty at the top level. */
  parent_id: string
  user_num: number
}

export interface OrgRole {
  id: string
  role_name: string
  /** Its holder is an administrator. */
  is_manager?: Flag
}

export interface OrgJob {
  id: string
  job_name: string
  main_job?: Flag
}

export interface OrgMember {
  /** The id of the user. */
  id: string
  username: string
  avatar?: string
  phone?: string
  /** The main administrator. */
  is_master?: Flag
  role?: OrgRole[]
  job?: OrgJob[]
}

/** A keyword without a `parent_id` searches the whole company. */
export interface OrgLevelQuery {
  keyword: string
  parent_id?: string
}

export interface OrgLevel {
  depart_list?: OrgDepartment[]
  user_list?: OrgMember[]
}

/** An empty `depart_id` adds a department; an empty `parent_id` is the top level. */
export interface DepartmentForm {
  depart_id: string
  depart_name: string
  parent_id: string
}

export interface DepartmentMembers {
  depart_id: string
  user_ids: string[]
}

export interface MemberRights {
  user_id: string
  role_ids: string[]
  job_ids: string[]
}

export interface InviteMessage {
  content: string
  title: string
  link: string
}

export interface InviteInfo {
  company: { name: string }
  inviter: { username: string }
}

export interface InviteForm {
  invite_code: string
  username: string
  phone: string
  /** Came by SMS. */
  code: string
  reason: string
  type: 2
}

export interface MemberDetail {
  id: string
  avatar?: string
  username: string
  phone?: string
  company?: { name: string }
  depart?: { depart_name: string }
  job?: Pick<OrgJob, 'job_name' | 'main_job'>[]
  role?: Pick<OrgRole, 'role_name'>[]
}

/** What was read from the photo of an ID card. Any value may be missing. */
export interface IdCard {
  username?: string
  sex?: '男' | '女' | ''
  /** Eight digits. `readIdPhoto` gives it as "YYYY-MM-DD". */
  birth?: string
  id_card?: string
}

/** 3 on staff, 4 left, 1 permanent, 2 temporary. */
type StaffTable = 1 | 2 | 3 | 4

export interface StaffQuery {
  project_sn: string
  keyword?: string
  table_type: StaffTable
}

/** Somebody in the department that runs a project. */
export interface ProjectMember {
  id: string
  /** Empty for somebody who is not in the company. */
  user_id: string
  project_sn: string
  name?: string
  username: string
  avatar?: string
  phone: string
  role_id: string
  role_name: string
  /** 1 permanent, 2 temporary. */
  staff_type: 1 | 2
  /** 1 on staff, 2 left. */
  staff_status: 1 | 2
  level?: string | number
  /** 0 not told, 1 male, 2 female. */
  sex: 0 | 1 | 2
  /** YYYY-MM-DD */
  birth: string
  idcard: string
}

/** As the list of a project's staff has them. */
export type ListedMember = Pick<ProjectMember, 'id' | 'name' | 'avatar' | 'role_name'> & { username?: string }

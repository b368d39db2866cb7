import type { CompanyAppealRecord, CompanyForm, CompanyRecord } from '@/server/types'
import { JOBS, ROLES } from '../../people.ts'
import type { World } from '../../world.ts'
import type { User } from '../accounts/world.ts'

export interface Company extends Pick<CompanyRecord, 'id' | 'name' | 'logo' | 'address'> {
  isIncomplete: boolean
  registration?: Omit<CompanyForm, 'id' | 'name' | 'logo' | 'address'>
}

export interface Membership {
  userId: string
  companyId: string
  isMaster?: true
  departmentId?: string
  /** The first is the main one. */
  jobIds: string[]
  roleIds: string[]
}

export interface Department {
  id: string
  companyId: string
  name: string
  parentId?: string
}

export interface HeldRequest {
  id: string
  userId: string
  companyId: string
  status: number
}

/** For an application or a report. One that has been agreed to is the right itself. */
export interface RightRequest extends HeldRequest {
  /** 0 open, 100 agreed, 200 refused. */
  status: 0 | 100 | 200
}

export interface JoinRequest extends HeldRequest {
  username: string
  reason: string
  inviter?: string
  /** 1 open, 2 agreed, 3 refused. */
  status: 1 | 2 | 3
}

declare module '../../world.ts' {
  interface World {
    companies: Company[]
    departments: Department[]
    memberships: Membership[]
    joinRequests: JoinRequest[]
    /** The memberships that they were written for, by code. */
    invitations: Map<string, Membership>
    appeals: { userId: string; record: CompanyAppealRecord }[]
    /** Servers differ in whether they pick the next company for somebody who leaves the current one. */
    picksNextCompany: boolean
  }
}

export function findMembership(world: World, userId: string, companyId: string): Membership | undefined {
  return world.memberships.find((held) => held.userId === userId && held.companyId === companyId)
}

/** Somebody who has just joined. */
export function newMember(userId: string, companyId: string, own: Partial<Membership> = {}): Membership {
  return { userId, companyId, jobIds: [], roleIds: [], ...own }
}

export const isManager = ({ roleIds }: Membership) => roleIds.includes(ROLES.管理员)

export const isAdministrator = (membership: Membership) =>
  membership.isMaster === true || isManager(membership)

export function membersOf(world: World, companyId: string): Membership[] {
  return world.memberships.filter((held) => held.companyId === companyId)
}

export const departmentsOf = (world: World, companyId: string) =>
  world.departments.filter((held) => held.companyId === companyId)

export const companyName = (world: World, companyId: string) =>
  world.companies.find(({ id }) => id === companyId)?.name ?? ''

export const administratorsOf = (world: World, companyId: string) =>
  membersOf(world, companyId).filter(isAdministrator)

export const departmentOf = (world: World, { departmentId }: Membership) =>
  world.departments.find(({ id }) => id === departmentId)

/** A member's jobs as the phones get them. */
export function jobsOf({ jobIds }: Membership) {
  const nameOf = (id: string) => Object.entries(JOBS).find(([, known]) => known === id)?.[0] ?? ''
  return jobIds.map((id, index) => ({ id, job_name: nameOf(id), main_job: index === 0 ? 1 : 0 }) as const)
}

/** A member's roles as the phones get them. */
export function rolesOf({ roleIds }: Membership) {
  return Object.entries(ROLES)
    .filter(([, id]) => roleIds.includes(id))
    .map(([role_name, id]) => ({ id, role_name, is_manager: id === ROLES.管理员 ? 1 : 0 }) as const)
}

export function companyRecord({ id, name, logo, address }: Company): CompanyRecord {
  return { id, name, logo, address }
}

export function currentCompany(world: World, user: User): Company | undefined {
  return world.companies.find(({ id }) => id === user.currentCompanyId)
}

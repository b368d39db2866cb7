import type { ApplicationEntry } from '@/server/types'
import type { World } from '../../world.ts'
import { findMembership, isAdministrator, type RightRequest } from '../companies/world.ts'
import type { ServedForm } from './forms/fields.ts'

export interface Application extends Omit<ApplicationEntry, 'author_status' | 'common_id'> {
  companyId: string
  /** Only the administrators may use it. */
  isRestricted?: true
  /** None for an application that keeps no records of this kind. */
  form?: ServedForm
}

declare module '../../world.ts' {
  interface World {
    applications: Application[]
    /** In each user's own order. */
    commonApplications: { id: string; userId: string; companyId: string; ca_id: string }[]
    rightRequests: (RightRequest & { ca_id: string; reason: string })[]
  }
}

/** The application that goes by this name in a company. */
export const applicationCalled = (world: World, companyId: string, name: string) =>
  world.applications.find((held) => held.companyId === companyId && held.app_name === name)

export function hasRight(
  world: World,
  userId: string,
  { isRestricted, companyId, ca_id }: Application,
): boolean {
  const membership = findMembership(world, userId, companyId)
  if (!isRestricted || (membership && isAdministrator(membership))) return true
  return world.rightRequests.some(
    (held) => held.userId === userId && held.ca_id === ca_id && held.status === 100,
  )
}

// What changes in a company when somebody leaves it.
import type { World } from '../../world.ts'
import { findUser } from '../accounts/world.ts'
import { advanceAll } from '../records/runFlow.ts'
import { membersOf, type Membership } from './world.ts'

/** Ends a membership, and with the last one the company. */
export function leaveCompany(world: World, leaving: Membership): void {
  const { userId, companyId } = leaving
  world.memberships = world.memberships.filter((held) => held !== leaving)
  const authority = world.projectAuthorities.find((held) => held.companyId === companyId)
  for (const entry of [...(authority?.tab ?? []), ...(authority?.project ?? [])])
    entry.visible_person = entry.visible_person.filter((person) => !(userId in person))
  if (membersOf(world, companyId).length === 0)
    world.companies = world.companies.filter(({ id }) => id !== companyId)
  advanceAll(world, companyId)
  const user = findUser(world, userId)
  if (user?.currentCompanyId !== companyId) return
  const others = world.memberships.filter((held) => held.userId === userId)
  user.currentCompanyId = (world.picksNextCompany ? others.at(-1)?.companyId : undefined) ?? ''
}

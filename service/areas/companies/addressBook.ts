import type { AddressEntry } from '@/server/types'
import type { World } from '../../world.ts'
import { departmentsOf, jobsOf, membersOf } from './world.ts'

/** The departments under one, then its people. Whoever has no department stands at the top. */
export function addressBook(world: World, companyId: string, hasPeople = true): AddressEntry[] {
  const departments = departmentsOf(world, companyId)
  const users = new Map(world.users.map((user) => [user.id, user]))
  const members = hasPeople ? membersOf(world, companyId) : []

  function level(depart_id?: string): AddressEntry[] {
    const below = departments.filter(({ parentId }) => parentId === depart_id)
    const people = members.filter(({ departmentId }) => departmentId === depart_id)
    return [
      ...below.map(({ id, name }) => ({ id, depart_id: id, depart_name: name, child: level(id) })),
      ...people.map((member) => {
        const { userId: id } = member
        const { username = '', avatar } = users.get(id) ?? {}
        return { id, user_id: id, username, avatar, post: jobsOf(member)[0]?.job_name ?? '', depart_id }
      }),
    ]
  }
  return level()
}

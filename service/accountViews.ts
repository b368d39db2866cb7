// The world's things as the servers send them.
import type { CompanyRecord, UserRecord } from '@/server/types'
import type { Company, User, World } from './world.ts'

export function userRecord({
  id,
  username,
  phone,
  avatar,
  gender,
  birthday,
  site_data,
  password,
}: User): UserRecord {
  return { id, username, phone, avatar, gender, birthday, site_data, is_set_password: password ? 1 : 0 }
}

export function companyRecord({ id, name, logo, address }: Company): CompanyRecord {
  return { id, name, logo, address }
}

export function currentCompany(world: World, user: User): Company | undefined {
  return world.companies.find(({ id }) => id === user.currentCompanyId)
}

import type { UserRecord } from '@/server/types'
import type { World } from '../../world.ts'

export interface User extends Omit<UserRecord, 'is_set_password'> {
  /** Empty while the user has none. */
  password: string
  /** Empty while the user has no company. */
  currentCompanyId: string
}

export interface OutsideAccount {
  id: string
  type: string
  openid: string
  nickname: string
  /** Absent while it has shown itself, but is bound to nobody. */
  userId?: string
}

declare module '../../world.ts' {
  interface World {
    users: User[]
    outsideAccounts: OutsideAccount[]
    /** By token. */
    sessions: Map<string, { userId: string; endsAt: number }>
    /** In ms, counted from a token's last use. */
    tokenLife: number
    /** The last code sent to each number, until it is used. */
    smsCodes: Map<string, { code: string; endsAt: number }>
    sendSms: (phone: string, code: string) => void
    /** The numbers that have been verified for a binding, by their `sign`. */
    verifiedPhones: Map<string, string>
    /** What the PC console shows as QR codes. */
    consoleCodes: Map<string, { endsAt: number; isUsed?: true }>
  }
}

export function findUser(world: World, userId: string): User | undefined {
  return world.users.find(({ id }) => id === userId)
}

export const usernameOf = (world: World, userId: string) => findUser(world, userId)?.username ?? ''

export function findUserByPhone(world: World, phone: string): User | undefined {
  return world.users.find((user) => user.phone === phone)
}

/** Somebody who has just registered. */
export function newUser(own: Pick<User, 'id' | 'phone' | 'username' | 'password'>): User {
  return { ...own, avatar: '', gender: 0, birthday: '', site_data: [], currentCompanyId: '' }
}

/** What the phones get of a user. */
export function userRecord({ password, currentCompanyId, ...record }: User): UserRecord {
  return { ...record, is_set_password: password ? 1 : 0 }
}

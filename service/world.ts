// Everything the local service knows, as plain data in memory. A restart begins again from the seed.
import type {
  CompanyRecord,
  GuideLog,
  StoredFile,
  SystemTexts,
  UserRecord,
  VersionRecord,
} from '@/server/records'
import type { Bucket } from './bucket/bucket.ts'

export interface User extends Omit<UserRecord, 'is_set_password'> {
  /** Empty while the user has none. */
  password: string
  /** Empty while the user has no company. */
  currentCompanyId: string
  pushClientId?: string
  unreadSystemMessages: number
  guideLogs: GuideLog[]
}

export interface Company extends Pick<CompanyRecord, 'id' | 'name' | 'logo' | 'address'> {
  isIncomplete: boolean
}

export interface Membership {
  userId: string
  companyId: string
  role: 'master' | 'manager' | 'member'
  department: string
  job: string
}

export interface JoinRequest {
  id: string
  userId: string
  companyId: string
  /** 1 open, 2 agreed, 3 refused. */
  status: 1 | 2 | 3
}

export interface OutsideAccount {
  id: string
  type: string
  openid: string
  nickname: string
  /** Absent while it has shown itself, but is bound to nobody. */
  userId?: string
}

export interface FileRecord extends StoredFile {
  key: string
  userId: string
  /** Absent when the file is the user's own. */
  companyId?: string
}

export interface World {
  users: User[]
  companies: Company[]
  memberships: Membership[]
  joinRequests: JoinRequest[]
  outsideAccounts: OutsideAccount[]
  /** Servers differ in whether they pick the next company for somebody who leaves the current one. */
  picksNextCompany: boolean
  systemTexts: SystemTexts
  /** The newest first. */
  appVersions: VersionRecord[]
  files: FileRecord[]
  bucket: Bucket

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
  consoleCodes: Map<string, { endsAt: number; signedIn?: { userId: string; companyId: string } }>
}

export function findMembership(world: World, userId: string, companyId: string): Membership | undefined {
  return world.memberships.find((held) => held.userId === userId && held.companyId === companyId)
}

export function findUserByPhone(world: World, phone: string): User | undefined {
  return world.users.find((user) => user.phone === phone)
}

/** Somebody who has just registered. */
export function newUser(own: Pick<User, 'id' | 'phone' | 'username' | 'password'>): User {
  const profile = { avatar: '', gender: 0 as const, birthday: '', site_data: [] }
  return { ...own, ...profile, currentCompanyId: '', unreadSystemMessages: 0, guideLogs: [] }
}

// Everything the local service knows, as plain data in memory. A restart begins again from the seed.
import type {
  ApplicationEntry,
  Banner,
  CompanyAppealRecord,
  CompanyForm,
  CompanyRecord,
  ConsoleField,
  FlowLogEntry,
  FormEditLog,
  FormFile,
  GuideLog,
  ListRow,
  MessageGroup,
  MsgMethod,
  MsgRecord,
  ReplyRecord,
  SocketFrame,
  SysMsgRecord,
  SystemTexts,
  UserRecord,
  VersionRecord,
  VideoRecord,
} from '@/server/types'
import type { Bucket } from './bucket/bucket.ts'
import type { ServedForm } from './seed/forms/fields.ts'
import { seedGroups } from './seed/home.ts'

export interface User extends Omit<UserRecord, 'is_set_password'> {
  /** Empty while the user has none. */
  password: string
  /** Empty while the user has no company. */
  currentCompanyId: string
  pushClientId?: string
  messageGroups: MessageGroup[]
  guideLogs: GuideLog[]
}

export interface Company extends Pick<CompanyRecord, 'id' | 'name' | 'logo' | 'address'> {
  isIncomplete: boolean
  registration?: Omit<CompanyForm, 'id' | 'name' | 'logo' | 'address'>
}

export interface Membership {
  userId: string
  companyId: string
  role: 'master' | 'manager' | 'member'
  department: string
  job: string
}

export interface HeldRequest {
  id: string
  userId: string
  companyId: string
  status: number
}

export interface JoinRequest extends HeldRequest {
  username: string
  reason: string
  inviter?: string
  /** 1 open, 2 agreed, 3 refused. */
  status: 1 | 2 | 3
}

/** For an application or a report. One that has been agreed to is the right itself. */
export interface RightRequest extends HeldRequest {
  /** 0 open, 100 agreed, 200 refused. */
  status: 0 | 100 | 200
}

export interface OutsideAccount {
  id: string
  type: string
  openid: string
  nickname: string
  /** Absent while it has shown itself, but is bound to nobody. */
  userId?: string
}

export interface FileRecord extends FormFile {
  key: string
  userId: string
  /** Absent when the file is the user's own. */
  companyId?: string
}

export interface Application extends Omit<ApplicationEntry, 'author_status' | 'common_id'> {
  companyId: string
  /** Only the administrators may use it. */
  isRestricted?: true
  /** None for an application that is a page of its own. */
  form?: ServedForm
}

/** One person's part in a node. */
export interface RunStep {
  id: string
  userId: string
  status: number
  opinion: string
  /** In ms; 0 until they have acted. */
  time: number
  /** They have had a message about it. */
  isAsked?: true
}

export interface RunNode {
  /** What the phones know as `run_flow_id`. */
  id: string
  node_id: string
  step_name: string
  step_type: 'start' | 'approver' | 'notifier'
  act_type: '' | 'and' | 'or'
  steps: RunStep[]
}

export interface SavedRecord {
  id: string
  ca_id: string
  userId: string
  /** 0 under way, 100 approved, 10 voided. */
  status: number
  isUrgent?: boolean
  /** By `field_sign`; of files, the ids. */
  main: Record<string, unknown>
  tables: Record<string, ListRow[]>
  /** The newest first. */
  editLogs: FormEditLog[]
  /** In ms. */
  createdAt: number
  flow: RunNode[]
  log: FlowLogEntry[]
  reply?: ReplyRecord
}

export interface Project {
  companyId: string
  sn: string
  title: string
  client: string
  amount: string
  isSettled: boolean
}

export interface OpenSocket {
  userId: string
  token: string
  send(frame: SocketFrame): void
  /** Breaks the connection, as a bad network does. */
  cut(): void
}

export interface World {
  lastId: number
  users: User[]
  companies: Company[]
  memberships: Membership[]
  joinRequests: JoinRequest[]
  appeals: { userId: string; record: CompanyAppealRecord }[]
  outsideAccounts: OutsideAccount[]
  /** The last one sent first. */
  messages: { userId: string; method: MsgMethod; record: MsgRecord }[]
  systemMessages: { userId: string; record: SysMsgRecord; isRead: boolean }[]
  banners: Banner[]
  videos: VideoRecord[]
  applications: Application[]
  /** In each user's own order. */
  commonApplications: { id: string; userId: string; companyId: string; ca_id: string }[]
  rightRequests: (RightRequest & { ca_id: string; reason: string })[]
  reportRequests: (RightRequest & { report_name: string; report_intro: string })[]
  /** The newest first. */
  records: SavedRecord[]
  /** The last one deleted first. */
  recycled: { id: string; record: SavedRecord; userId: string; time: number }[]
  /** A membership names its department by name. */
  departments: { id: string; companyId: string; name: string; parentId?: string }[]
  projects: Project[]
  dictionary: { companyId: string; dict_type: string; dict_label: string }[]
  /** Suppliers, teams, materials. */
  relations: { companyId: string; relation_id: string; values: Record<string, string | string[]> }[]
  /** The File fields on a PC that wait for a phone, each with the ids of the files that have come. */
  consoleFields: (ConsoleField & { fileIds: string[] })[]
  /** Servers differ in whether they pick the next company for somebody who leaves the current one. */
  picksNextCompany: boolean
  systemTexts: SystemTexts
  /** The newest first. */
  appVersions: VersionRecord[]
  files: FileRecord[]
  bucket: Bucket

  /** By token. */
  sessions: Map<string, { userId: string; endsAt: number }>
  sockets: Set<OpenSocket>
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

export function administratorsOf(world: World, companyId: string): Membership[] {
  return world.memberships.filter((held) => held.companyId === companyId && held.role !== 'member')
}

export function nextId(world: World): string {
  return String(++world.lastId)
}

export function findUser(world: World, userId: string): User | undefined {
  return world.users.find(({ id }) => id === userId)
}

export const usernameOf = (world: World, userId: string) => findUser(world, userId)?.username ?? ''

export function hasRight(
  world: World,
  userId: string,
  { isRestricted, companyId, ca_id }: Application,
): boolean {
  if (!isRestricted || findMembership(world, userId, companyId)?.role !== 'member') return true
  return world.rightRequests.some(
    (held) => held.userId === userId && held.ca_id === ca_id && held.status === 100,
  )
}

export function findUserByPhone(world: World, phone: string): User | undefined {
  return world.users.find((user) => user.phone === phone)
}

/** Somebody who has just registered. */
export function newUser(own: Pick<User, 'id' | 'phone' | 'username' | 'password'>): User {
  const profile = { avatar: '', gender: 0 as const, birthday: '', site_data: [] }
  return { ...own, ...profile, currentCompanyId: '', messageGroups: seedGroups(), guideLogs: [] }
}

// The servers' records, in the servers' own field names. The local service answers with the same types.

/** The JSON body of every reply. Only the number 1 is success. */
export interface ResponseEnvelope<Data = unknown> {
  code: number
  msg: string
  data: Data
}

export interface PageQuery {
  page: number
  page_size: number
}

export interface ListPage<Row> {
  list: Row[]
  page: number
  last_page: number
  total?: number
}

/** The servers write a flag either way. */
export type Flag = boolean | 0 | 1

export interface TokenRecord {
  token: string
  /** The token's life in ms. */
  expires: number
  /** When it ends, in ms since the epoch. Absent on a freshly issued one. */
  newDate?: number
}

export interface LoginForm {
  phone: string
  code: string
  password: string
  /** 1 by SMS code, 2 by password. */
  type: 1 | 2
}

/** What every way of signing in answers. */
export interface SignInRecord extends TokenRecord {
  user_info?: Partial<UserRecord>
  default_company?: Partial<CompanyRecord> | null
}

/** An outside account that is not bound to a phone number yet; it comes with code 2002. */
export interface UnboundAccount {
  openid: string
  type: string
}

/** All six texts are sent in every mode. */
export interface RegisterForm {
  phone: string
  code: string
  password: string
  password_confirmation: string
  invite_code: string
  username: string
  /** Stands in for the code when the number has been verified already. */
  sign?: string
}

export interface PasswordForm {
  old_password: string
  password: string
  password_confirmation: string
  /** 1 the first password, 2 a change. */
  type: 1 | 2
}

export interface PhoneForm {
  new_phone: string
  code: string
}

export interface PhoneBindingAnswer extends SignInRecord {
  /** Comes in place of everything else when the number is verified, but has no user yet. */
  sign?: string
}

export interface OauthLoginPayload {
  type: 'qq' | 'wechat' | 'apple'
  code?: string
  oauth_info: Record<string, unknown>
}

export type DingTalkLogin = { type: 'ding'; code: string } | { type: 'h5_ding'; code: string; corpId: string }

export interface BindingRow {
  /** Only while an account is linked. */
  id?: string
  type: string
  nickname?: string
}

export interface ConsoleLogin {
  uid: string
  cid: string
  code: string
}

export interface VersionRecord {
  version: string
  url: string
  /** What is new, as plain text. */
  contents?: string
}

export interface Division {
  name: string
  code: string
}

/** Province, city and district, then the detail address. A level without a choice is "", {} or missing. */
export type SiteValue = (Partial<Division> | string)[]

export interface Profile {
  username: string
  avatar: string
  /** 0 not told, 1 male, 2 female. */
  gender: 0 | 1 | 2
  birthday: string
  site_data: SiteValue
}

export interface UserRecord extends Profile {
  id: string
  phone: string
  is_set_password: Flag
}

export interface CompanyRecord {
  id: string
  name: string
  logo: string
  address: string
  is_default?: boolean
  unread_num?: number
  /** In search results: 0 not applied, 1 applied, 2 a member. */
  status?: 0 | 1 | 2
}

export interface CurrentCompany extends CompanyRecord {
  is_manager: Flag
  is_master: Flag
  /** Set while the company's data are NOT complete. */
  is_perfect: Flag
}

export interface UserInfoRecord {
  user: UserRecord
  /** Its id is empty when the user has no company. */
  company: CurrentCompany
  depart?: { depart_name: string }
  job?: { job_name: string; main_job: Flag }[]
}

/** For a user without a company, the server leaves the company out or empty. */
export interface UserInfoAnswer extends Omit<UserInfoRecord, 'company'> {
  company?: Partial<CurrentCompany> | null
}

/** The service's legal and help texts, all HTML. */
export interface SystemTexts {
  system_serve_agreement: string
  system_privacy_policy: string
  system_thirdparty_sdk: string
  system_statement: string
  system_help: string
  system_copyright: string
  system_service_phone: string
}

/** On requests to join the company: 2 agrees, 3 refuses. */
export interface MembershipDecision {
  apply_id: string[]
  status: 2 | 3
}

/** On requests for a report or an application: 100 agrees, 200 refuses. */
export interface RightDecision {
  ids: string[]
  status: 100 | 200
}

export interface AppVersionRecord {
  version: string
  versionCode: number | string
  url: string
}

/** A temporary key to the bucket. */
export interface StsCredentials {
  region: string
  accessKeyId: string
  accessKeySecret: string
  stsToken: string
  bucket: string
}

/** A file in the bucket, of which the server knows nothing yet. */
export interface UploadedFile {
  url: string
  bucket: string
  /** The object's key. */
  name: string
  size: number
}

export interface FileRegistration extends UploadedFile {
  /** For an avatar, feedback or an appeal. */
  no_company?: 1
  etag?: string
  originalName?: string
}

export interface StoredFile {
  id: string
  url: string
}

export type GuideName = 'mainIndex' | 'mainWorkbench' | 'mainProject' | 'mainMine'

export interface GuideLog {
  device: string
  guide_type: 'common'
  guide_name: GuideName
}

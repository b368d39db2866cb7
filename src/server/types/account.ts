import type { Flag, SiteValue } from './common'
import type { CompanyRecord, CurrentCompany } from './companies'

export interface TokenRecord {
  token: string
  /** The token's life in ms. */
  expires: number
  /** When the token ends, in ms since the epoch. Absent on a freshly issued token. */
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
  default_company?: Partial<CompanyRecord>
}

/** An outside account that is not bound to a phone number yet; it comes with code 2002. */
export interface UnboundAccount {
  openid: string
  type: string
}

/** The six required texts are all sent, whether a user registers, resets the password or binds an outside account. */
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

export interface UserInfoRecord {
  user: UserRecord
  /** Its id is empty when the user has no company. */
  company: CurrentCompany
  depart?: { depart_name: string }
  job?: { job_name: string; main_job: Flag }[]
}

/** For a user without a company, the server leaves the company out or empty. */
export interface UserInfoAnswer extends Omit<UserInfoRecord, 'company'> {
  company?: Partial<CurrentCompany>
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
  /** How to use the PC console. Its address is in `system_pc_addr`. */
  system_flow_addr: string
  system_pc_addr: string
}

/** An administrator's answer to requests to join the company. `status`: 2 agrees, 3 refuses. */
export interface MembershipDecision {
  apply_id: string[]
  status: 2 | 3
}

/** An administrator's answer to requests for a report or an application. `status`: 100 agrees, 200 refuses. */
export interface RightDecision {
  ids: string[]
  status: 100 | 200
}

export interface AppVersionRecord {
  version: string
  versionCode: number | string
  url: string
}

import type { Division, Flag } from './common'
import type { StoredFile } from './files'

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

export interface CurrentCompany extends Omit<CompanyRecord, 'address'> {
  is_manager: Flag
  is_master: Flag
  /** Set while the company's data are NOT complete. */
  is_perfect: Flag
}

export interface CompanyScale {
  id: string
  name: string
  /** In people. */
  min: number
  max: number
}

export interface CompanyForm {
  /** Only when an existing company is edited. */
  id?: string
  name: string
  legal_person: string
  legal_number: string
  credit_code: string
  scale_id: string
  /** Province, city and district; the district's texts may be empty. */
  site_data: Division[]
  address: string
  logo: string
  business_license: StoredFile[]
}

/** A company as the server stores it. The site is in separate fields, and the scale in `scale_id` or in `scale`. */
export interface CompanyInfo extends Partial<Omit<CompanyForm, 'site_data'>> {
  province?: string
  province_code?: string
  city?: string
  city_code?: string
  area?: string
  area_code?: string
  scale?: { scale_id: string }
}

/** Comes with the refusal of a company that is registered already. */
export interface CompanyClash {
  id: string
  name: string
  credit_code: string
  user_master?: { name: string; phone: string }
}

export interface JoinApplication {
  cid: string
  username: string
  apply_reason: string
}

export type CompanyField = Exclude<keyof CompanyForm, 'id' | 'logo' | 'business_license'>

export interface CompanyAppealForm {
  appeal_name: string
  appeal_phone: string
  dispute_company_id: string
  business_license: StoredFile[]
  /** What the appellant tried to register, and the text that each field showed. */
  register_info: CompanyForm & { showText: Partial<Record<CompanyField, string>> }
}

export interface CompanyAppealRecord extends CompanyAppealForm {
  /** The id of the appeal, never of a company. */
  id?: string
  appeal_id?: string
  /** 0 waiting, 1 being looked at, 2 accepted, 3 refused. */
  status?: number
  result?: string
  create_time?: number
  update_time?: number
}

// What subcontractors and suppliers see of a company's records, by a link and without an account.
import type { FileRegistration, StoredFile } from './files'
import type { SiteValue } from './common'
import type { FormDefinition, ListRow, RecordKey } from './forms'
import type { ReplyRecord } from './flows'

/** The record that a link names. */
export type OutsideKey = Omit<RecordKey, 'uid'>

interface OutsideMain {
  id: string
  company_id: string
  company_name?: string
  source_prj_name?: string
  /** 10 once it has been voided. */
  status?: number | string
}

/** A complaint about quality. Some values have a second field, which comes from an older form. */
export interface Complaint extends OutsideMain {
  wentimiaoshu?: string
  tousuneirong?: string
  tousuren?: string
  tousuriqi?: string
  zhenggaizerenren?: string
  beitousuren?: string
  zerenrendianhua?: string
  beitousurendianhua?: string
  fujian?: StoredFile[] | ''
}

/** A company's order of material. */
export interface SupplyOrder extends OutsideMain {
  project_sn?: string
  project_name?: string
  daohuoshijian?: string
  daohuodizhi?: SiteValue | ''
  gonghuoleixing?: string
  gongyingshang?: string
  lianxiren?: string
  lianxidianhua?: string
  gonghuojine?: string | number
  cailiaofuzeren?: string
  fuzerendianhua?: string
}

export interface RecordViewH5<Main = Complaint | SupplyOrder> {
  data: { main: Main; child_ghxd_gonghuoqingdan?: ListRow[] }
  config: FormDefinition & { app_table: { table_name: string } }
  reply?: ReplyRecord
}

export interface OutsideReply extends OutsideKey {
  company_id: string
  reply_content: string
  reply_file: StoredFile[]
}

export interface OutsideFile extends Omit<FileRegistration, 'no_company'> {
  company_id: string
}

/** The day, the amount and the remark that a supplier enters for a shipment. */
interface ShipmentFields {
  fahuoriqi: string
  fahuojine: string | number
  beizhu: string
}

export interface ShipmentEntry extends ShipmentFields {
  id: string
}

export interface ShipmentSave
  extends ShipmentFields, Pick<SupplyOrder, 'company_id' | 'project_sn' | 'daohuodizhi' | 'gongyingshang'> {
  /** The id of the order. */
  link_id: string
  id: ''
  fahuoren: string
  fahuodianhua: string
  detail: ListRow[]
}

/** A shipment, with the values of its order. */
export interface Shipment {
  main: SupplyOrder & ShipmentFields & Pick<ShipmentSave, 'fahuoren' | 'fahuodianhua'>
  detail: ListRow[]
  /** The application that takes the shipment into stock. */
  ca_id: string
  config: FormDefinition & { app_id: string }
  /** Set once the shipment is in stock. */
  enter_status?: boolean | number | string
}

import type { AddressEntry } from './pickers'
import type { Flag, PageQuery } from './common'

/** A picked person. The id and the name are in both pairs of fields that the server knows. */
export interface NoticeReceiver extends Partial<AddressEntry> {
  workNo?: string
  userName?: string
  /** They have opened the notice. */
  read?: Flag
}

export type ContentSource = '自定义内容' | '外部链接'

/** A value that a save leaves out is stored as empty. */
export interface NoticeValues {
  fqr?: string
  fqrid?: string
  faqirq?: string
  gonggaobiaoti?: string
  gonggaofenlei?: string
  neironglaiyuan?: ContentSource
  /** HTML, or an address. */
  gonggaoneirong?: string
  dingshifasong?: boolean
  fasongshijian?: string
  jieshouren?: NoticeReceiver[]
}

export interface NoticeRecord extends NoticeValues {
  id: string
}

/** An empty id makes a new notice. */
export interface NoticeSave extends NoticeRecord {
  ca_id: string
  app_id: string
}

export interface NoticeQuery extends PageQuery {
  company_id: string
  serach?: string
}

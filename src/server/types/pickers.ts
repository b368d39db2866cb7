// What the picker pages of a form ask for, and list.
import type { PageQuery } from './common'
import type { Caller, ListSearch, RecordListConfig } from './forms'

export interface DictQuery {
  dict_type: string
  dict_label?: string
}

export interface RelationCell {
  key: string
  title: string
  value?: string | number | string[]
  baseRules?: string
}

export interface RelationColumn {
  key: string
  title: string
  /** The dictionary of the column's values. */
  code?: string
  /** 1: the column takes a whole line. */
  line?: number | string
  baseRules?: string
}

export interface RelationQuery extends PageQuery {
  company_id: string
  relation_id: string
  parameters?: string
  keyword: string
}

export interface RelationList {
  data: { list: RelationCell[][]; total: number }
  config: RelationColumn[]
}

/** A record's values by `field_sign`. `status` is "1" once it is approved. */
export type AssociationRecord = Record<string, unknown>

export interface AssociationQuery {
  company_id: string
  target: string
  page: number
  search?: ListSearch
}

export interface AssociationList {
  content: { list: AssociationRecord[]; last_page: number }
  config: RecordListConfig
}

export interface LinkedRowsQuery extends Pick<AssociationQuery, 'company_id' | 'target'> {
  app_id?: string
  link_table?: string
  link_sign?: string
  link_value?: unknown
}

/** A department (`depart_name`), a person (`username`) or a role (`role_name`). */
export interface AddressEntry {
  id: string
  depart_name?: string
  child?: AddressEntry[]
  /** Only for a person: the id of the department. */
  depart_id?: string
  username?: string
  user_id?: string
  avatar?: string
  post?: string
  role_name?: string
  role_id?: string
}

export interface BringbackQuery extends Caller, PageQuery {
  back_sign: string
  keyword: string
  project_sn?: string
}

interface BringbackColumn {
  back_value: string
  back_label: string
  line?: number | boolean
}

/** A record that is already settled has `balance`. The user then has to confirm `balance_title` to pick it. */
export type BringbackRecord = Record<string, unknown> & { balance?: boolean | number; balance_title?: string }

export type BringbackResult =
  { head: BringbackColumn[]; content: { list: BringbackRecord[]; total: number } } | AddressEntry[]

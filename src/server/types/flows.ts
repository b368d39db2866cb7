// Approval flows: as they are previewed, as they run, and as they are listed.
import type { StoredFile } from './files'
import type { Caller, FormField, FormFlag, RecordView } from './forms'
import type { CardRecord, FilterField } from './lists'

/** A person, whose id and name are in one of three pairs of fields: in a running flow, in a preview, or once picked. */
export interface FlowMember {
  audit_user_id?: string
  audit_username?: string
  user_id?: string
  username?: string
  workNo?: string
  userName?: string
  personalPhoto?: ''
  avatar?: string
  /** 1 not reached, 0 in progress, 100 passed, 2, 3 and 10 refused. The dictionary `appr_state` names them. */
  status?: number | string
  /** The person's opinion. */
  attr_info?: string
  update_time?: number | string
}

/** The people that a notifier node starts with, under "0", "1" and so on. */
type FlowPresets = Partial<Record<`${number}`, FlowMember>>

/** Stands in place of a node's people where the submitter picks them. */
export interface FlowChoice extends FlowPresets {
  multi: FormFlag
  range?: FlowPresets & { approvals?: FlowMember[] }
}

export interface FlowNode {
  id?: string | number
  node_id: string
  step_name: string
  /** "start", "notifier" for readers, or anything else for approvers. */
  step_type: string
  /** "and": all must pass. "or": one decides. */
  act_type?: string
  mem?: FlowMember[] | FlowChoice
  /** On the first node: an approver must give an opinion. */
  approve_opinion?: FormFlag
  run_flow_id?: string
  /** Set by the app, not by the server, but sent with a save. */
  nodeClass?: string
}

export interface FlowLogEntry {
  msg: string
  update_time?: number | string
}

export interface FlowQuery extends Caller {
  ca_id: string
  flow_condition: Record<string, unknown>
  project_sn?: string
}

export interface FlowStep {
  run_flow_id: string
  run_flow_step_id: string
}

/** A record as one of its flow's people sees it. */
export interface ApprovalView extends RecordView {
  base: { approve: FormFlag; app_name: string; code?: string[] }
}

export interface Approval extends FlowStep {
  uid: string
  attr_info: string
  /** The editable fields, as the form holds them. */
  table_field: FormField[]
  /** The flow as it was loaded. `new_flow` is the flow for the changed fields. Both are sent, or neither. */
  flow?: FlowNode[]
  new_flow?: FlowNode[]
}

export interface StepAction {
  run_flow_step_id: string
  uid: string
  memo: string
}

export interface Handover extends StepAction {
  mem: { username: string; user_id: string }[]
}

export interface Countersign extends Handover {
  node_id: string
  act_type: 'and' | 'or'
  step_name: string
}

export interface FlowListConfig {
  tab?: { text: string; value: string | number }[]
  tab_type?: string
  search?: FilterField[]
}

export interface FlowListQuery extends Caller {
  /** The tab and the filter, as JSON. */
  param: string
  page: number
}

export interface FlowListItem extends CardRecord, Partial<FlowStep> {
  /** The page that owns the record. */
  url?: string
  skip_id?: string
}

export interface RecycleEntry extends CardRecord {
  id: string
  url?: string
  data_id: string
  ca_id: string
  app_id: string
}

/** A page with fewer than `page_size` items is the last. */
export interface FlowList<Item> {
  list: Item[]
  page_size: number | string
}

/** Without `create_time` (in seconds), nobody has replied. */
export interface ReplyRecord {
  create_time?: number | string
  reply_content?: string
  reply_file?: StoredFile[]
}

export interface ReplySave extends Caller {
  id: string
  ca_id: string
  reply_content: string
  reply_file: StoredFile[]
}

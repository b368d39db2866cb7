import type { Flag } from './common'
import type { FilterField } from './lists'

export type MsgMethod = 'backlog' | 'material' | 'notice' | 'project' | 'report' | 'warning' | 'im'

export interface MsgLine {
  key?: string
  value?: string | number
  is_row?: Flag
  is_warn?: Flag
  is_hidden?: Flag
  is_html?: Flag
}

/** What a material message has in place of its lines. */
export interface MaterialContent {
  type?: string
  name?: string
  time?: number
  desc?: string
  user?: string
}

export interface MsgRecord {
  /** The id of this user's copy of the message. This id marks it as read. */
  log_id: string
  /** The id of the message itself. This id marks it as handled. */
  msg_id: string
  /** In ms. */
  send_time: number
  is_read: Flag
  /** Only for a to-do: 1 open, 2 handled. */
  status?: number
  is_urgent?: Flag
  /** Set by the app, in ms. */
  read_time?: number
  company_id?: string

  name?: string
  app_name?: string
  title?: string
  content?: MsgLine[]
  icon?: string
  icon_url?: string

  url?: string
  /** Only for a to-do: 2 is only to be read, 3 and 4 are requests to the administrators. */
  genre?: number
  /** A word in a project message, a number in a report. */
  type?: string | number
  /** The id of the record that the message is about. */
  skip_id?: string
  run_flow_id?: string
  run_flow_step_id?: string
  ca_id?: string
  custom_status?: Flag
  custom_url?: string
}

export interface MsgOwner {
  cid: string
  uid: string
}

/** All messages that are newer than the time asked for, and the number of unread system messages. */
export type MsgBatch = Partial<Record<MsgMethod, MsgRecord[]>> & { unreadNum?: number }

export interface MsgPageQuery extends MsgOwner {
  method: MsgMethod
  /** The page begins after this message, or at the newest message if this is empty. */
  log_id: string
  page_size: number
  /** The filter, as JSON. */
  param: string
}

export interface MessageListTab {
  text: string
  /** -1 stands for every message. */
  value: string | number
  emptyUrl?: string
}

export interface MessageListForm {
  /** The field that the tabs split on. */
  tab_type?: string
  tab?: MessageListTab[]
  search?: FilterField[]
}

export interface SysMsgLink {
  title: string
  url?: string
  company_name?: string
}

export interface SysMsgRecord {
  log_id: string
  send_time: number
  type?: string
  title: string
  content: string
  image_url?: string
  url?: SysMsgLink[] | ''
  skip_id?: string
  company_id?: string
}

export type SocketFrame =
  | { cmd: 'system.event'; method: MsgMethod; data: MsgRecord }
  | { cmd: 'system.event'; method: 'system'; data: Partial<SysMsgRecord> }
  | { cmd: 'system.error'; data: { code: number } }

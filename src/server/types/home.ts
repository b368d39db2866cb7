import type { Flag } from './common'
import type { MsgMethod } from './messages'

export type GuideName = 'mainIndex' | 'mainWorkbench' | 'mainProject' | 'mainMine'

export interface GuideLog {
  device: string
  guide_type: 'common'
  guide_name: GuideName
}

/** A kind of message, as the home tab lists it. */
export interface MessageGroup {
  id: string
  type: MsgMethod
  name: string
  icon: string
  is_show: Flag
  is_rotation: Flag
}

export interface Banner {
  title: string
  /** HTML. */
  content: string
  image_url?: { url: string; name?: string }[]
}

export interface FlowCounts {
  apply: number
  approve: number
  send: number
}

/** A department with its id in DingTalk. */
export interface SyncedDepartment {
  id: string
  did: string
}

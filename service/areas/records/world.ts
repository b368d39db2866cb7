import type { FlowLogEntry, FormEditLog, ListRow, ReplyRecord } from '@/server/types'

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

declare module '../../world.ts' {
  interface World {
    /** The newest first. */
    records: SavedRecord[]
    /** The last one deleted first. */
    recycled: { id: string; record: SavedRecord; userId: string; time: number }[]
  }
}

import type { AttendGroup, AttendShift, ClockRecord, RepairRule, ShiftSection } from '@/server/types'

export interface HeldGroup extends AttendGroup {
  /** Of its members. */
  userIds: string[]
  /** The departments whose new members shall be taken in, too. */
  joinedBy?: string[]
}

export interface HeldShift extends AttendShift {
  section: (ShiftSection & { id: string })[]
}

/** What a company has settled from a moment on. A change begins a new plan, and so touches no past day. */
export interface AttendPlan {
  companyId: string
  /** "YYYY-MM-DD", or with the time behind it. */
  from: string
  groups: HeldGroup[]
  shifts: HeldShift[]
  rules: RepairRule[]
}

interface HeldPunch {
  companyId: string
  userId: string
  /** The day whose shift it counts for. */
  day: string
  record: ClockRecord
}

declare module '../../world.ts' {
  interface World {
    /** The oldest first. */
    attendPlans: AttendPlan[]
    /** In the order in which they were made. */
    punches: HeldPunch[]
  }
}

// Attendance: who clocks in, when and where. A time of day is "hh:mm" or empty, a duration is in whole minutes.
import type { Position } from '@/device/types'
import type { PageQuery } from './common'
import type { StoredFile } from './files'
import type { FlowNode } from './flows'
import type { FormFlag, RecordLocks, RecordView } from './forms'

/** A place where a punch counts as a normal one. Anywhere else, it is an outside punch. */
export interface CheckInPlace extends Position {
  title: string
  address: string
  /** The radius in metres. */
  offset: number
}

/** A working period. One to three periods make a shift. */
export interface ShiftSection {
  /** 1, 2 or 3. */
  number: number
  start_time: string
  end_time: string
  /** 1: the start (or the end, in `end_across`) lies on the day after the shift's own. */
  start_across: 0 | 1
  end_across: 0 | 1
}

export interface AttendShift {
  id: string
  name: string
  /** How many periods the shift has, as a text or as a number. */
  section_type: string | number
  section: ShiftSection[]
  work_time: number
  /** How many days of attendance one worked day counts for. */
  attend_days: number | string
  is_rest_time: 0 | 1
  rest_time_start: string
  rest_time_end: string
  /** From how many minutes on, being late counts as seriously late (or as absence, in `absent_time`). 0 turns it off. */
  serious_late_time: number
  absent_time: number
}

export type Weekday = 'monday' | 'tuesday' | 'wednesday' | 'thursday' | 'friday' | 'saturday' | 'sunday'

/** The weekdays hold the ids of their shifts; an empty one is a day of rest. */
export interface AttendGroup extends Record<Weekday, string> {
  id: string
  group_name: string
  owner?: { id: string; username: string }
  skip_holidays: 0 | 1
  /** Whether members may clock in outside of every place, and whether this takes a remark and a photo. */
  enable_outside_check: 0 | 1
  enable_outside_remark: 0 | 1
  enable_outside_camera: 0 | 1
  location: CheckInPlace[]
}

/** How often, and for what, members may ask for a card that replaces a punch. */
export interface RepairRule {
  id: string
  name: string
  enable: 0 | 1
  /** How many cards a member may ask for in a month. */
  max_times: number | string
  /** Flags for a missing, a late and an early punch: "1,1,0". */
  supply_types: string
  owner_id: string
  group_ids: string[]
}

/** A period with the time limits of its day, which are "YYYY-MM-DD hh:mm:ss". */
export interface TimedSection extends ShiftSection {
  id: string
  section_type: string | number
  /** From this time on, the first punch counts as the end of the period, and its start is missing. */
  end_time_begin: string
  /** The latest time at which the end can be punched. */
  end_time_after?: string
  /** From this time on, the statistics show an unpunched start as missing. */
  start_time_after?: string
}

export interface TodayShift extends Pick<
  AttendShift,
  'id' | 'section_type' | 'serious_late_time' | 'absent_time'
> {
  section: TimedSection[]
}

export interface OwnGroup extends AttendGroup {
  repair?: Pick<RepairRule, 'enable' | 'name' | 'max_times' | 'supply_types'>
}

export type PunchKind = 'start' | 'end'

/** One punch. The fields about shift and group are left out on a day of rest, and for a user without a group. */
export interface ClockRecord extends Position {
  user_id: string
  shift?: TodayShift
  /** The number of the period. */
  number: number
  group_id?: string
  group_name?: string
  shift_id?: string
  section_id?: string
  /** When the punch was due. */
  section_time?: string
  from_type: PunchKind
  /** In seconds. */
  clock_time: number
  address: string
  /** 2: outside of every place. */
  type: 1 | 2
  outside_remark?: string
  outside_image?: string
  /** 1 late, 2 seriously late, 3 absent. */
  is_late?: 0 | 1 | 2 | 3
  /** How many minutes late, as a text. */
  late_time?: 0 | string
  is_early?: 0 | 1
  early_time?: 0 | string
  section_type?: string | number
  /** When an outside punch was sent: "hh:mm:ss". */
  time?: string
}

/** A `group` or `shift` that is an empty list or text stands for none. */
export interface AttendToday {
  group: OwnGroup | [] | ''
  shift: TodayShift | [] | ''
  /** The oldest first. */
  clock: ClockRecord[]
  text_list?: string[] | Record<string, string>
}

/** A punch as the statistics list it. */
export interface ListedPunch extends ClockRecord {
  /** 1: the punch comes from an approved card, whose record is `bk_id`. */
  is_repair?: 0 | 1
  bk_id?: string
}

export interface DayAttendance {
  section?: TimedSection[]
  /** Something was irregular on that day, unless this is empty or 0. */
  sign: string | number
  section_type: string | number
  /** Empty where no shift applies. */
  group_id: string
  week: { date_time: string }
  /** The punches by kind and period, such as `start1`. An empty list stands for none. */
  list: Partial<Record<`${PunchKind}${number}`, ListedPunch>> | ListedPunch[]
  rule: string
  num: number
  /** In hours. */
  work_t: number
}

/** The days of a month, by date. */
export type MonthAttendance = Partial<Record<string, DayAttendance>>

/** The totals of one person or of a company. The pages show all keys that come, in the order in which they come. */
export type AttendTotals = Partial<Record<string, number | string>>

export interface PeriodQuery {
  start_time: string
  end_time: string
}

export interface TeamDay {
  lackNum: number
  lateNum: number
  outsideNum: number
  list: { depart_name: string; attend_num: number; user_num: number; work_t: number }[]
}

/** A punch that a card can replace. */
export interface RepairShiftEntry {
  /** Its last two characters name the fault. */
  text: string
  time: string
  type: PunchKind
  number: number
  /** 1 missing, 2 late, 3 early. */
  r_type: 1 | 2 | 3
}

/** The cards that the user may ask for on a day. Without a rule that applies to the user, there is no `repair`. */
export interface RepairDay {
  repair?: {
    /** Flags by `r_type`: "1,1,0". */
    supply_types: string
    /** How many cards are left this month. */
    sur_num?: number
  }
  repair_text: string
  shift: TodayShift | ''
  shift_list: RepairShiftEntry[]
}

/** A card that replaces a punch. */
export interface RepairApplication {
  /** "YYYY-MM-DD hh:mm", on the shift's day. */
  bukashijian: string
  bukaliyou: string
  tupian: StoredFile[]
  ca_id: string
  section_time: string
  repair_type: RepairShiftEntry['r_type']
  from_type: PunchKind
  number: number
  shenqingrenid: string
  shenqingren: string
  shift: TodayShift | ''
  /** Absent while the application is new. */
  id?: string
  /** Absent if the running flow simply goes on. */
  flow?: FlowNode[]
}

export interface RepairRow extends Pick<RepairApplication, 'bukashijian' | 'bukaliyou' | 'shenqingren'> {
  id: string
  status: number
  faqirq: string
}

/** The ranges are in ms. */
export interface RepairListQuery extends PageQuery {
  bukaliyou?: string
  faqirq?: [start: number, end: number]
  bukashijian?: [start: number, end: number]
}

export interface RepairDetail extends Pick<RecordView, 'flow' | 'log'> {
  data: Partial<RepairApplication> &
    RecordLocks & { id: string; sn?: string; depart?: string; shift_text?: string }
  config?: { expedite_status?: FormFlag }
}

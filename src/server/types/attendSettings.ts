// The attendance settings of a company, as its managers' pages list, load and save them.
import type { AttendGroup, AttendShift, RepairRule } from './attendance'

export interface SettingRow {
  id: string
  name: string
  /** Only for a group: the number of its members. */
  num?: number
  /** Only for a shift or a rule: its description, line by line. */
  text?: string[]
}

export interface AttendSettings {
  group: SettingRow[]
  shift: SettingRow[]
  repair: SettingRow[]
}

type PeriodTimes = Record<
  `${'one' | 'two' | 'three'}_${'on' | 'off'}_time`,
  /** "hh:mm", or empty. */
  string
>

export interface ShiftRow extends PeriodTimes {
  id: string
  type_name: string
  /** Shown in place of the times. */
  text?: string[]
}

export interface GroupRow {
  id: string
  group_name: string
  show: string[]
}

export interface GroupPerson {
  user_id: string
  username: string
  avatar?: string
}

export interface GroupDepartment {
  /** Empty for people without a department. */
  depart_id: string
  depart_name: string
  /** 1: whoever joins the department later enters the attendance group, too. */
  isJoin: 0 | 1
}

export interface GroupDepartmentNode extends GroupDepartment {
  child: (GroupPerson | GroupDepartmentNode)[]
}

export interface GroupInfo extends Omit<AttendGroup, 'id'> {
  group_user: GroupDepartmentNode[]
  /** The shifts that the group's weekdays use. */
  shift_list: Pick<AttendShift, 'id' | 'name' | 'section'>[]
}

/** A new setting has no id yet. */
type Stored<Setting extends { id: string }> = Omit<Setting, 'id'> & { id?: string }

export interface GroupForm extends Stored<Omit<AttendGroup, 'owner'>> {
  /** Both texts are empty when nobody is in charge. */
  owner: { id: string; username: string }
  user: { depart: GroupDepartment[]; person: GroupPerson[] }
}

export type ShiftForm = Stored<AttendShift>
export type RuleForm = Stored<RepairRule>

export interface RuleInfo extends Omit<RepairRule, 'group_ids'> {
  owner?: { username: string }
  group_list: { id: string }[]
}

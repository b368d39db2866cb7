// What a company's managers settle about attendance, as its pages list, load and save it.
import type { AttendGroup, AttendShift, RepairRule } from './attendance'

export interface SettingRow {
  id: string
  name: string
  /** Of a group: how many members it has. */
  num?: number
  /** Of a shift or a rule: what it says, line by line. */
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
  /** 1: whoever joins it later enters the group, too. */
  isJoin: 0 | 1
}

export interface GroupDepartmentNode extends GroupDepartment {
  child: (GroupPerson | GroupDepartmentNode)[]
}

export interface GroupInfo extends AttendGroup {
  group_user: GroupDepartmentNode[]
  /** Those that its weekdays use. */
  shift_list: Pick<AttendShift, 'id' | 'name' | 'section'>[]
}

/** What is new has no id. */
type Stored<Setting extends { id: string }> = Omit<Setting, 'id'> & { id?: string }

export interface GroupForm extends Stored<Omit<AttendGroup, 'owner'>> {
  /** Both texts are empty when nobody is in charge. */
  owner: { id: string; username: string }
  user: { depart: GroupDepartment[]; person: GroupPerson[] }
}

export type ShiftForm = Stored<AttendShift>
export type RuleForm = Stored<RepairRule>

export interface RuleInfo extends Omit<RepairRule, 'group_ids'> {
  owner?: { username: string } | null
  group_list: { id: string }[]
}

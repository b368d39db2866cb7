// What managers settle. It counts from that day on, so that no past one changes.
import type {
  AttendSettings,
  AttendShift,
  CheckInPlace,
  GroupDepartmentNode,
  GroupInfo,
  GroupRow,
  RuleInfo,
  SettingRow,
} from '@/server/types'
import {
  hasPauses,
  pointsOf,
  sectionsOf,
  shiftRow,
  workTime,
} from '../../../src/features/attendance/rules/shiftPoints.ts'
import { DAYS, everyDay } from '../../../src/features/attendance/rules/weekdays.ts'
import {
  administrator,
  object,
  objects,
  oneOf,
  paged,
  Refusal,
  text,
  texts,
  wholeNumber,
  type Answers,
  type Call,
} from '../../call.ts'
import { dateTimeText, nextId, type World } from '../../world.ts'
import { findMembership, membersOf, type Membership } from '../companies/world.ts'
import { planAt, shiftText } from './days.ts'
import type { AttendPlan, HeldGroup, HeldShift } from './world.ts'

/** A company, as it works now. */
function presentPlan(world: World, companyId: string): AttendPlan {
  const from = dateTimeText(world.now())
  return { ...(planAt(world, companyId, from) ?? { companyId, groups: [], shifts: [], rules: [] }), from }
}

const currentPlan = (call: Call) => presentPlan(call.world, administrator(call).companyId)

const settle = (world: World, plan: AttendPlan) => void world.attendPlans.push(plan)

/** Somebody new in a department joins the group that takes its newcomers, if there is one, and leaves their own. */
export function joinGroup(world: World, { userId, companyId, departmentId = '' }: Membership): void {
  const plan = presentPlan(world, companyId)
  const joined = plan.groups.find(({ joinedBy }) => joinedBy?.includes(departmentId))
  if (joined && !joined.userIds.includes(userId))
    settle(world, { ...plan, groups: putGroup(plan, { ...joined, userIds: [...joined.userIds, userId] }) })
}

function find<Item extends { id: string }>(items: readonly Item[], id: unknown): Item {
  const found = items.find((item) => item.id === id)
  if (!found) throw new Refusal('该数据已被删除')
  return found
}

/** In place of the stored one, or behind all others. */
function put<Item extends { id: string }>(items: readonly Item[], item: Item): Item[] {
  return items.some(({ id }) => id === item.id)
    ? items.map((held) => (held.id === item.id ? item : held))
    : [...items, item]
}

/** Somebody is in one group only: the one that was saved last. */
function putGroup({ groups }: AttendPlan, group: HeldGroup): HeldGroup[] {
  const others = groups.map((held) => ({
    ...held,
    userIds: held.userIds.filter((id) => !group.userIds.includes(id)),
  }))
  return put(others, group)
}

const without = <Item extends { id: string }>(items: readonly Item[], id: string) =>
  items.filter((item) => item.id !== id)

function named(call: Call, field: string, missing: string): string {
  const name = text(call, field).trim()
  if (!name) throw new Refusal(missing)
  return name
}

const flag = (call: Call, name: string) => oneOf(call, name, [0, 1])

function readShift(call: Call, stored?: HeldShift): Omit<HeldShift, 'id'> {
  const section_type = oneOf(call, 'section_type', ['1', '2', '3'])
  const sent = objects(call, 'section').map(
    ({ fields }) => fields as unknown as AttendShift['section'][number],
  )
  const section = sectionsOf(pointsOf(sent), Number(section_type))
  const [is_rest_time, rest_time_start, rest_time_end] = [
    flag(call, 'is_rest_time'),
    text(call, 'rest_time_start'),
    text(call, 'rest_time_end'),
  ]
  const rest = is_rest_time ? { start_time: rest_time_start, end_time: rest_time_end } : undefined
  const work_time = oneOf(call, 'work_time', [workTime(section, rest)])
  const isWhole = section.every(({ start_time, end_time }) => start_time && end_time)
  const isTrue = section.every((period, index) =>
    Object.entries(period).every(([key, value]) => sent[index]?.[key as keyof typeof period] === value),
  )
  if (!isWhole || !isTrue || !hasPauses(section) || sent.length !== section.length)
    throw new Refusal('打卡时段不正确')
  const attend_days = Number(call.fields.attend_days)
  if (!(attend_days > 0)) throw new Refusal('出勤天数不正确')
  return {
    name: named(call, 'name', '请填写班次名称'),
    section_type,
    // The punches of today name their period by its id.
    section: section.map((period, index) => ({
      ...period,
      id: stored?.section[index]?.id ?? nextId(call.world),
    })),
    work_time,
    attend_days,
    is_rest_time,
    rest_time_start,
    rest_time_end,
    serious_late_time: wholeNumber(call, 'serious_late_time', 0),
    absent_time: wholeNumber(call, 'absent_time', 0),
  }
}

const readPlace = (call: Call): CheckInPlace => ({
  title: text(call, 'title'),
  longitude: Number(call.fields.longitude),
  latitude: Number(call.fields.latitude),
  address: text(call, 'address'),
  offset: wholeNumber(call, 'offset', 1),
})

function readGroup(call: Call, { companyId, shifts }: AttendPlan): Omit<HeldGroup, 'id'> {
  const ids = ['', ...shifts.map(({ id }) => id)]
  const weekdays = everyDay((day) => oneOf(call, day, ids))
  if (Object.values(weekdays).every((id) => !id)) throw new Refusal('请正确设置考勤时间')
  const [owner, user] = [object(call, 'owner'), object(call, 'user')]
  const userIds = objects(user, 'person').map((person) => text(person, 'user_id'))
  if (userIds.some((id) => !findMembership(call.world, id, companyId))) throw new Refusal('成员不属于该企业')
  return {
    group_name: named(call, 'group_name', '请填写考勤组名称'),
    owner: text(owner, 'id') ? { id: text(owner, 'id'), username: text(owner, 'username') } : undefined,
    ...weekdays,
    skip_holidays: flag(call, 'skip_holidays'),
    enable_outside_check: flag(call, 'enable_outside_check'),
    enable_outside_remark: flag(call, 'enable_outside_remark'),
    enable_outside_camera: flag(call, 'enable_outside_camera'),
    location: objects(call, 'location').map(readPlace),
    userIds,
    joinedBy: objects(user, 'depart').flatMap((depart) =>
      flag(depart, 'isJoin') && depart.fields.depart_id ? [text(depart, 'depart_id')] : [],
    ),
  }
}

function departmentsOf(
  world: World,
  companyId: string,
  { userIds, joinedBy = [] }: HeldGroup,
): GroupDepartmentNode[] {
  const members = membersOf(world, companyId).filter(({ userId }) => userIds.includes(userId))
  const users = new Map(world.users.map((user) => [user.id, user]))
  const ids = new Set(members.map(({ departmentId = '' }) => departmentId))
  return [...ids].map((depart_id) => ({
    depart_id,
    depart_name: world.departments.find(({ id }) => id === depart_id)?.name ?? '没有部门的人员',
    isJoin: joinedBy.includes(depart_id) ? 1 : 0,
    child: members
      .filter(({ departmentId = '' }) => departmentId === depart_id)
      .map(({ userId: user_id }) => {
        const { username = '', avatar } = users.get(user_id) ?? {}
        return { user_id, username, avatar }
      }),
  }))
}

const usedShifts = (group: HeldGroup, { shifts }: AttendPlan) =>
  shifts.filter(({ id }) => DAYS.some((day) => group[day] === id))

const hoursText = (minutes: number) => `工作时长${Math.round((minutes / 60) * 10) / 10}小时`

export const settingAnswers: Answers = {
  'GET /application/attend/setting'(call) {
    const { groups, shifts, rules } = currentPlan(call)
    const group = groups.map(({ id, group_name: name, userIds }): SettingRow => ({
      id,
      name,
      num: userIds.length,
    }))
    const shift = shifts.map((held): SettingRow => {
      const { id, name, work_time } = held
      return { id, name, text: [shiftText(held).slice(name.length + 1), hoursText(work_time)] }
    })
    const repair = rules.map(({ id, name, enable, max_times, group_ids }): SettingRow => {
      const limit = enable ? `每月最多补卡${max_times}次` : '不允许补卡'
      return { id, name, text: [`适用${group_ids.length}个考勤组`, limit] }
    })
    return { data: { group, shift, repair } satisfies AttendSettings }
  },

  'GET /application/attend/shift_list'(call) {
    const rows = currentPlan(call).shifts.map(shiftRow)
    return { data: 'page' in call.fields ? paged(call, rows) : { list: rows } }
  },

  // Without pages, it answers with the bare rows.
  'GET /application/attend/group_list'(call) {
    const plan = currentPlan(call)
    const rows = plan.groups.map((group): GroupRow => {
      const { id, group_name, userIds } = group
      return { id, group_name, show: [`${userIds.length}人`, ...usedShifts(group, plan).map(shiftText)] }
    })
    return { data: 'page' in call.fields ? paged(call, rows) : rows }
  },

  'GET /application/attend/shift_info'(call) {
    return { data: find(currentPlan(call).shifts, call.fields.id) satisfies AttendShift }
  },

  'POST /application/attend/store_shift'(call) {
    const plan = currentPlan(call)
    const stored = call.fields.id === undefined ? undefined : find(plan.shifts, call.fields.id)
    const shift = { ...readShift(call, stored), id: stored?.id ?? nextId(call.world) }
    settle(call.world, { ...plan, shifts: put(plan.shifts, shift) })
    return { msg: '保存成功' }
  },

  'POST /application/attend/del_shift'(call) {
    const plan = currentPlan(call)
    const { id } = find(plan.shifts, call.fields.id)
    const user = plan.groups.find((group) => usedShifts(group, plan).some((shift) => shift.id === id))
    if (user) throw new Refusal(`考勤组【${user.group_name}】正在使用该班次，无法删除`)
    settle(call.world, { ...plan, shifts: without(plan.shifts, id) })
    return { msg: '删除成功' }
  },

  'GET /application/attend/group_info'(call) {
    const plan = currentPlan(call)
    const group = find(plan.groups, call.fields.id)
    const { userIds, joinedBy, ...shown } = group
    const group_user = departmentsOf(call.world, plan.companyId, group)
    return { data: { ...shown, group_user, shift_list: usedShifts(group, plan) } satisfies GroupInfo }
  },

  'POST /application/attend/store_group'(call) {
    const plan = currentPlan(call)
    const stored = call.fields.id === undefined ? undefined : find(plan.groups, call.fields.id)
    const group = { ...readGroup(call, plan), id: stored?.id ?? nextId(call.world) }
    settle(call.world, { ...plan, groups: putGroup(plan, group) })
    return { msg: '保存成功' }
  },

  'POST /application/attend/del_group'(call) {
    const plan = currentPlan(call)
    const { id } = find(plan.groups, call.fields.id)
    const rule = plan.rules.find(({ group_ids }) => group_ids.includes(id))
    if (rule) throw new Refusal(`补卡规则【${rule.name}】适用于该考勤组，无法删除`)
    settle(call.world, { ...plan, groups: without(plan.groups, id) })
    return { msg: '删除成功' }
  },

  'GET /application/attend/repair_info'(call) {
    const { rules } = currentPlan(call)
    const { group_ids, ...rule } = find(rules, call.fields.id)
    const owner = call.world.users.find(({ id }) => id === rule.owner_id)
    const data: RuleInfo = {
      ...rule,
      owner: owner && { username: owner.username },
      group_list: group_ids.map((id) => ({ id })),
    }
    return { data }
  },

  'POST /application/attend/store_repair'(call) {
    const plan = currentPlan(call)
    const stored = call.fields.id === undefined ? undefined : find(plan.rules, call.fields.id)
    const group_ids = texts(call, 'group_ids')
    for (const id of group_ids) find(plan.groups, id)
    if (!/^[01],[01],[01]$/.test(text(call, 'supply_types'))) throw new Refusal('补卡类型不正确')
    const rule = {
      id: stored?.id ?? nextId(call.world),
      name: named(call, 'name', '请填写规则名称'),
      enable: flag(call, 'enable'),
      max_times: wholeNumber(call, 'max_times', 0),
      supply_types: text(call, 'supply_types'),
      owner_id: text(call, 'owner_id'),
      group_ids,
    }
    settle(call.world, { ...plan, rules: put(plan.rules, rule) })
    return { msg: '保存成功' }
  },

  'POST /application/attend/del_repair'(call) {
    const plan = currentPlan(call)
    settle(call.world, { ...plan, rules: without(plan.rules, find(plan.rules, call.fields.id).id) })
    return { msg: '删除成功' }
  },
}

// Who works when and where at the demonstration's first company, with two months of punches of every kind.
import type { AttendGroup, CheckInPlace, PunchKind, RepairRule, ShiftSection } from '@/server/types'
import { periodTimes } from '../../../src/features/attendance/rules/periods.ts'
import { judgedPunch } from '../../../src/features/attendance/rules/punches.ts'
import { clockText, DAY, dateText, HOUR, MINUTE, SECOND, timeOf } from '../../../src/lib/time.ts'
import { MAP_PLACES } from '../../map/places.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { nextId, type World } from '../../world.ts'
import { addApplication, builtIn, OFFICE } from '../applications/seed.ts'
import { addRecord, type Story } from '../records/seed.ts'
import { dayAfter, groupOn, timedShift, type Member } from './days.ts'
import { repairForm } from './repairForm.ts'
import { REPAIR } from './repairs.ts'
import type { HeldGroup, HeldShift } from './world.ts'

const { master, manager, foreman, projectHead, clerk, ganger, storekeeper } = DEMO_PEOPLE
const DAYS = 60

/** "08:00-12:00"; an end that is not later than its start lies on the next day. */
export function newShift(world: World, name: string, ...periods: string[]): HeldShift {
  const section = periods.map((text, index): ShiftSection & { id: string } => {
    const [start_time = '', end_time = ''] = text.split('-')
    const end_across = end_time > start_time ? 0 : 1
    return { id: nextId(world), number: index + 1, start_time, end_time, start_across: 0, end_across }
  })
  const work = section.map((period) => periodTimes('2026-01-01', period))
  return {
    id: nextId(world),
    name,
    section_type: String(section.length),
    section,
    work_time: work.reduce((sum, { start, end }) => sum + (end - start) / MINUTE, 0),
    attend_days: 1,
    is_rest_time: 0,
    rest_time_start: '',
    rest_time_end: '',
    serious_late_time: 30,
    absent_time: 120,
  }
}

function placeNamed(wanted: string, offset = 300): CheckInPlace {
  const place = MAP_PLACES.find(({ name }) => name === wanted)
  if (!place) throw new Error(`The map has no ${wanted}`)
  const { name: title, longitude, latitude, address } = place
  return { title, longitude, latitude, address, offset }
}

/** Everybody works on the same shift from Monday on, for so many days. */
export function newGroup(
  world: World,
  group_name: string,
  people: { id: string }[],
  shift: HeldShift,
  own: Partial<AttendGroup> & { days?: number } = {},
): HeldGroup {
  const { days = 7, ...rest } = own
  const on = (day: number) => (day <= days ? shift.id : '')
  return {
    id: nextId(world),
    group_name,
    owner: { id: manager.id, username: manager.username },
    monday: on(1),
    tuesday: on(2),
    wednesday: on(3),
    thursday: on(4),
    friday: on(5),
    saturday: on(6),
    sunday: on(7),
    skip_holidays: 1,
    enable_outside_check: 1,
    enable_outside_remark: 0,
    enable_outside_camera: 0,
    location: [placeNamed('青岭建设工程有限公司')],
    userIds: people.map(({ id }) => id),
    ...rest,
  }
}

/** It begins half an hour after the service's start, so that somebody can be in time whenever it is tried. */
function startingSoon(now: number): string {
  const start = Math.min(
    Math.ceil((now + HOUR / 2) / (5 * MINUTE)) * 5 * MINUTE,
    timeOf(`${dateText(now)} 23:55`),
  )
  return `${clockText(start)}-${clockText(start + 8 * HOUR)}`
}

/** By how many minutes the start and the end of a period were off. Nothing stands for a missed punch. */
const HABITS: [start?: number, end?: number][] = [
  [-6, undefined],
  [-12, 6],
  [7, 4],
  [-5, 15],
  [-3, -25],
  [-8, 3],
  [45, 5],
  [-2, 9],
  [undefined, 4],
  [-15, 12],
  [150, 2],
  [-4, 8],
  [-9, 1],
]

function seedPunches(world: World, member: Member, day: string, [start, end]: (typeof HABITS)[number]): void {
  const [group, shift] = [groupOn(world, member, day), timedShift(world, member, day)]
  const { address = '', latitude = 0, longitude = 0 } = group?.location[0] ?? {}
  const where = { address, latitude, longitude }
  for (const section of shift?.section ?? []) {
    const due = periodTimes(day, section)
    const add = (from_type: PunchKind, off?: number) => {
      if (off === undefined || !group || !shift) return
      const time = due[from_type] + off * MINUTE
      if (time > world.now()) return
      const type = off === 9 ? 2 : 1
      const tap = { user_id: member.userId, clock_time: time / SECOND, ...where, type } as const
      const record = judgedPunch(tap, from_type, section, { group, shift })
      world.punches.push({ ...member, day, record })
    }
    add('start', start)
    add('end', end)
  }
}

/** A card for the first punch of a day. */
export function missedStart(
  world: World,
  { id, username }: { id: string; username: string },
  day: string,
  bukaliyou: string,
): Story {
  const shift = timedShift(world, { userId: id, companyId: QINGLING }, day)
  const section_time = shift?.section[0]?.start_time ?? ''
  const main = {
    bukashijian: `${day} ${section_time}`,
    bukaliyou,
    tupian: [],
    section_time,
    repair_type: 1,
    from_type: 'start',
    number: 1,
    shift,
    shenqingrenid: id,
    shenqingren: username,
  }
  return { app_name: REPAIR, by: id, main }
}

export function seedAttendance(world: World): void {
  addApplication(world, {
    app_name: REPAIR,
    app_group: OFFICE,
    icon_url: 'icon-attendance',
    icon_color: '#f08200',
    describe: '缺卡、迟到、早退的补卡申请',
    ...builtIn('checkingInRepair'),
    form: repairForm,
  })

  const now = world.now()
  const [today, first] = [dateText(now), dateText(now - DAYS * DAY)]
  const [day, halves, night] = [
    newShift(world, '白班', '08:30-17:30'),
    newShift(world, '上下午班', '08:00-12:00', '13:30-17:30'),
    newShift(world, '夜班', '22:00-06:00'),
  ]
  const groups = [
    newGroup(world, '机关考勤组', [master, manager], day, { days: 5 }),
    newGroup(world, '工程部考勤组', [foreman], day),
    newGroup(world, '项目部考勤组', [projectHead, clerk], halves, {
      location: [placeNamed('云杉路综合管廊项目部', 500), placeNamed('青岭建设工程有限公司')],
    }),
    newGroup(world, '夜班考勤组', [ganger], night),
    newGroup(world, '东塘河考勤组', [storekeeper], day, {
      location: [placeNamed('东塘河整治工程项目部')],
      enable_outside_camera: 1,
      enable_outside_remark: 1,
    }),
  ]
  const rule: RepairRule = {
    id: nextId(world),
    name: '通用补卡规则',
    enable: 1,
    max_times: 3,
    supply_types: '1,1,1',
    owner_id: manager.id,
    group_ids: groups.map(({ id }) => id),
  }
  const plan = { companyId: QINGLING, from: first, groups, shifts: [day, halves, night], rules: [rule] }
  const soon = newShift(world, '应急班', startingSoon(now))
  const onCall = newGroup(world, '工程部考勤组', [foreman], soon, { id: groups[1]?.id })
  world.attendPlans.push(plan, {
    ...plan,
    from: today,
    shifts: [...plan.shifts, soon],
    groups: groups.map((group) => (group.id === onCall.id ? onCall : group)),
  })

  const members = groups.flatMap(({ userIds }) => userIds).map((userId) => ({ userId, companyId: QINGLING }))
  for (let ago = DAYS; ago > 0; ago--) {
    members.forEach((member, index) => {
      const habit = HABITS[(ago - 1 + (member.userId === foreman.id ? 0 : index + 1)) % HABITS.length]
      if (habit) seedPunches(world, member, dayAfter(today, -ago), habit)
    })
  }

  const forgotten = missedStart(world, foreman, dayAfter(today, -9), '早上在钢筋棚验收，忘记打卡')
  addRecord(world, { ...forgotten, age: 8 * DAY, passes: Infinity })
}

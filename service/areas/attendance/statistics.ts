// Every figure is counted from the punches and the approved cards, at the moment it is asked for.
import type { AttendTotals, MonthAttendance, TeamDay } from '@/server/types'
import { disposeAttendance, isMissing } from '../../../src/features/attendance/rules/timeline.ts'
import { dateText, timeOf } from '../../../src/lib/time.ts'
import { administrator, currentMembership, Refusal, text, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { departmentsOf, membersOf } from '../companies/world.ts'
import { dayRecord, hours } from './dayRecords.ts'
import { dayAfter, type Member } from './days.ts'

/** Its figures, and those of a single day. */
function countDay(world: World, day: ReturnType<typeof dayRecord>) {
  const entries = disposeAttendance(day, world.now())
  const made = entries.flatMap((entry) => (isMissing(entry) ? [] : [entry]))
  const late = made.filter(({ is_late, is_repair }) => is_late && !is_repair)
  const early = made.filter(({ is_early, is_repair }) => is_early && !is_repair)
  const sum = (minutes: unknown[]) => minutes.reduce<number>((total, value) => total + Number(value), 0)
  return {
    attended: made.length > 0 ? 1 : 0,
    shifts:
      day.section?.filter((_, index) => day.list[`start${index + 1}`] ?? day.list[`end${index + 1}`])
        .length ?? 0,
    rest: day.isRest && made.length === 0 ? 1 : 0,
    late: late.length,
    lateTime: sum(late.map(({ late_time }) => late_time)),
    early: early.length,
    earlyTime: sum(early.map(({ early_time }) => early_time)),
    lack: entries.filter(isMissing).length,
    absent: late.filter(({ is_late }) => is_late === 3).length,
    outside: made.filter(({ type }) => type === 2).length,
    work: day.work,
  }
}

type Counts = ReturnType<typeof countDay>

/** The days so far of the period that a call names. Its dates may lack their zeros. */
function daysIn(call: Call): string[] {
  const [first, last] = [text(call, 'start_time'), text(call, 'end_time')].map((date) => dateText(date))
  const today = dateText(call.world.now())
  if (!first || !last || Number.isNaN(timeOf(first)) || first > last) throw new Refusal('日期不正确')
  const days: string[] = []
  for (let day = first; day <= last && day <= today; day = dayAfter(day)) days.push(day)
  return days
}

const countDays = (world: World, member: Member, days: string[]): Counts[] =>
  days.map((day) => countDay(world, dayRecord(world, member, day)))

const total = (counts: Counts[], key: keyof Counts) => counts.reduce((sum, count) => sum + count[key], 0)
const average = (counts: Counts[]) => hours(total(counts, 'work') / Math.max(total(counts, 'attended'), 1))

export const statisticsAnswers: Answers = {
  'GET /application/attend/total'(call) {
    const { world } = call
    const member = currentMembership(call)
    const month = text(call, 'month')
    if (!/^\d{4}-\d{2}$/.test(month)) throw new Refusal('参数 month 不正确')
    const data: MonthAttendance = {}
    for (let day = `${month}-01`; day.startsWith(month); day = dayAfter(day)) {
      const { work, isRest, section, ...held } = dayRecord(world, member, day)
      // The phones mark every day that has periods, and nothing can be said yet of those to come.
      data[day] = { ...held, section: day > dateText(world.now()) ? [] : section }
    }
    return { data }
  },

  'GET /application/attend/total_detail'(call) {
    const counts = countDays(call.world, currentMembership(call), daysIn(call))
    const data = {
      work_days: total(counts, 'attended'),
      work_shift_num: total(counts, 'shifts'),
      rest_num: total(counts, 'rest'),
      late_num: total(counts, 'late'),
      late_time: total(counts, 'lateTime'),
      early_num: total(counts, 'early'),
      early_time: total(counts, 'earlyTime'),
      lack_num: total(counts, 'lack'),
      absent_num: total(counts, 'absent'),
      outside_num: total(counts, 'outside'),
      work_t: average(counts),
      cc_num: 0,
      qj_num: 0,
    }
    return { data: data satisfies AttendTotals }
  },

  'GET /application/attend/team_day'(call) {
    const { world } = call
    const { companyId } = administrator(call)
    const day = text(call, 'day')
    const people = membersOf(world, companyId).map((member) => ({
      departmentId: member.departmentId,
      counts: countDay(world, dayRecord(world, member, day)),
    }))
    const having = (key: keyof Counts) => people.filter(({ counts }) => counts[key] > 0).length
    const list = departmentsOf(world, companyId).flatMap(({ id, name: depart_name }) => {
      const counts = people.filter(({ departmentId }) => departmentId === id).map((person) => person.counts)
      if (counts.length === 0) return []
      return [
        {
          depart_name,
          attend_num: total(counts, 'attended'),
          user_num: counts.length,
          work_t: average(counts),
        },
      ]
    })
    return {
      data: {
        lackNum: having('lack'),
        lateNum: having('late'),
        outsideNum: having('outside'),
        list,
      } satisfies TeamDay,
    }
  },

  'GET /application/attend/team_total'(call) {
    const { world } = call
    const { companyId } = administrator(call)
    const days = daysIn(call)
    const people = membersOf(world, companyId).map((member) => countDays(world, member, days))
    const having = (key: keyof Counts) => people.filter((counts) => total(counts, key) > 0).length
    const data = {
      attendNum: having('attended'),
      work_days: total(people.flat(), 'shifts'),
      rest_num: having('rest'),
      lateNum: having('late'),
      earlyNum: having('early'),
      early_time: total(people.flat(), 'earlyTime'),
      lackNum: having('lack'),
      absentNum: having('absent'),
      outsideNum: having('outside'),
      work_t: average(people.flat()),
    }
    return { data: data satisfies AttendTotals }
  },
}

// @vitest-environment node
import { expect, test } from 'vitest'
import type { ClockRecord, MonthAttendance, OwnGroup, PunchKind, RepairDay, TodayShift } from '@/server/types'
import { judge, judgePost } from '../../../src/features/attendance/rules/punches.ts'
import { SECOND, timeOf } from '../../../src/lib/time.ts'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { dayIn } from '../../world.ts'
import { issueToken } from '../accounts/signIn.ts'
import { addRecord } from '../records/seed.ts'
import { isDue, reject, repeal, turnsOf } from '../records/runFlow.ts'
import type { SavedRecord } from '../records/world.ts'
import { groupOn } from './days.ts'
import { missedStart, newGroup, newShift } from './seed.ts'

interface Today {
  group?: OwnGroup
  shift: TodayShift | []
  clock: ClockRecord[]
}

const { foreman } = DEMO_PEOPLE

/** The foreman's phone, with the rules of the app, and the service in May 2026. */
function startDay() {
  const world = createWorld()
  const service = createService(world)
  const headers = { token: issueToken(world, foreman.id).token }
  Object.assign(world, { attendPlans: [], punches: [] })

  async function ask(path: string, body?: object) {
    const init = { method: body ? 'POST' : 'GET', headers, body: JSON.stringify(body) }
    const answer = await service.request(`/service/api/application/${path}`, init)
    return (await answer.json()) as { code: number; data: unknown }
  }

  return {
    world,
    /** From then on he works like this, in a group that is new, or in none at all. */
    work(from: string, periods: string) {
      const shifts = periods ? [newShift(world, '班次', ...periods.split(' '))] : []
      const groups = shifts.map((shift) => newGroup(world, '考勤组', [foreman], shift))
      const group_ids = groups.map(({ id }) => id)
      const limits = { enable: 1, max_times: 2, supply_types: '1,1,1' } as const
      const rules = [{ id: 'rule', name: '补卡规则', owner_id: '', ...limits, group_ids }]
      world.attendPlans.push({ companyId: QINGLING, from: `2026-05-${from}`, shifts, groups, rules })
    },
    /** Taps the button, and says what it was. */
    async punch(text: string) {
      const now = timeOf(`2026-05-${text}`)
      world.now = () => now
      const data = (await ask('attend/index')).data as Today
      const shift = 'id' in data.shift ? data.shift : undefined
      const { section, from_type } = judge({ shift, clock: data.clock }, now)
      const judgement = section && shift && judgePost(from_type, section, shift, now)
      const { code } = await ask('attend/clock', {
        user_id: foreman.id,
        number: section?.number ?? 1,
        from_type,
        clock_time: now / SECOND,
        type: 1,
        ...(section && { shift, group_id: data.group?.id, shift_id: shift?.id, section_id: section.id }),
        ...judgement,
      })
      expect(code).toBe(1)
      return `${from_type}${judgement?.is_late ? ' late' : ''}`
    },
    /** The punches for which a card is on offer. */
    async cardsAt(text: string, day: string) {
      world.now = () => timeOf(`2026-05-${text}`)
      const { shift_list } = (await ask(`repair/index?day=2026-05-${day}`)).data as RepairDay
      return shift_list.map((entry) => entry.text)
    },
    /** Asks for a card for a missing punch. */
    async askForCard(day: string, from_type: PunchKind) {
      const time = { start: '08:30', end: '17:30' }[from_type]
      const { code } = await ask('repair/apply', {
        bukashijian: `2026-05-${day} ${time}`,
        bukaliyou: '忘记打卡',
        tupian: [],
        section_time: time,
        repair_type: 1,
        from_type,
        number: 1,
        shift: '',
        shenqingrenid: foreman.id,
        shenqingren: foreman.username,
        flow: [{ node_id: 'repair_head' }, { node_id: 'repair_reader' }],
      })
      return code === 1
    },
    async hoursOf(day: string) {
      const days = (await ask('attend/total?month=2026-05')).data as MonthAttendance
      return days[`2026-05-${day}`]?.work_t
    },
  }
}

test.each<[string, [day: string, periods: string][], punches: string, offers: string, hours: number]>([
  [
    'overtime past midnight counts for the day that it began on',
    [['20', '08:30-17:30']],
    '20 08:20, 21 00:30, 21 08:20',
    'start, end, start',
    16.2,
  ],
  ['until four in the morning', [['20', '08:30-17:30']], '20 08:00, 21 04:00', 'start, end', 20],
  ['and no longer', [['20', '08:30-17:30']], '20 08:00, 20 17:30, 21 04:01', 'start, end, start', 9.5],
  [
    'or half-way to an early start',
    [
      ['20', '14:00-22:00'],
      ['21', '05:00-13:00'],
    ],
    '20 14:00, 21 02:30, 21 02:31',
    'start, end, start',
    12.5,
  ],
  [
    'a night keeps its window',
    [['20', '22:00-06:00']],
    '20 22:00, 21 09:59, 21 21:50',
    'start, end, start',
    12,
  ],
  [
    'who is moved to another group during a night ends that night, and begins the next day',
    [
      ['20', '22:00-06:00'],
      ['20 23:00', '08:30-17:30'],
    ],
    '20 21:55, 21 06:04, 21 08:20',
    'start, end, start',
    8.2,
  ],
  [
    'also where the next day begins before the night ends',
    [
      ['20', '22:00-06:00'],
      ['20 23:00', '05:00-13:00'],
    ],
    '20 21:55, 21 06:04',
    'start, end',
    8.2,
  ],
  [
    'who is taken out of every group during a night still ends it',
    [
      ['20', '22:00-06:00'],
      ['20 23:00', ''],
    ],
    '20 21:55, 21 06:04, 21 12:00',
    'start, end, start',
    8.2,
  ],
  [
    'a shift at midnight is not begun too late by whoever comes before it',
    [['20', '00:00-08:00']],
    '19 23:50, 20 08:03, 20 23:51',
    'start, end, start',
    8.2,
  ],
  [
    'who has missed the start after a break can still end the day',
    [['20', '08:00-12:00 13:30-17:30']],
    '20 07:58, 20 12:02, 20 17:36',
    'start, end, end',
    4.1,
  ],
  [
    'who is moved to another group goes on with the day',
    [
      ['20', '08:30-17:30'],
      ['20', '08:00-12:00 13:00-17:00'],
    ],
    '20 08:20, 20 09:00, 20 12:50, 20 17:00',
    'start, end, start, end',
    4.8,
  ],
])('%s', async (_, plans, punches, offers, hours) => {
  const phone = startDay()
  const offered: string[] = []
  for (const [index, text] of punches.split(', ').entries()) {
    const plan = plans[index]
    if (plan) phone.work(...plan)
    offered.push(await phone.punch(text))
  }
  expect(offered.join(', ')).toBe(offers)
  expect(await phone.hoursOf('20')).toBe(hours)
})

test('the break of a shift is no work, also in a night', async () => {
  const { world, ...phone } = startDay()
  phone.work('20', '22:00-06:00')
  const rest = { is_rest_time: 1, rest_time_start: '00:30', rest_time_end: '01:30' }
  Object.assign(world.attendPlans[0]?.shifts[0] ?? {}, rest)
  for (const time of ['20 22:00', '21 06:00']) await phone.punch(time)
  expect(await phone.hoursOf('20')).toBe(7)
})

test('who has clocked in before joining any group does not start again', async () => {
  const phone = startDay()
  expect(await phone.punch('20 08:20')).toBe('start')
  phone.work('20', '08:00-17:00')
  expect(await phone.punch('20 09:00')).toBe('end')
  expect(await phone.punch('20 17:00')).toBe('end')
  expect(await phone.hoursOf('20')).toBe(8.7)
})

test('a card replaces only what was due already, and names the next day', async () => {
  const phone = startDay()
  phone.work('20', '22:00-06:00')
  expect(await phone.cardsAt('21 05:59', '20')).toEqual(['第1次上班 22:00 缺卡'])
  expect(await phone.cardsAt('21 06:00', '20')).toEqual(['第1次上班 22:00 缺卡', '第1次下班 次日06:00 缺卡'])
})

test('a card for a time after midnight counts from there on', async () => {
  const { world, ...phone } = startDay()
  phone.work('20', '22:00-06:00')
  expect(await phone.punch('21 06:00')).toBe('end')
  const card = missedStart(world, foreman, '2026-05-20', '忘记打卡')
  Object.assign(card.main, { bukashijian: '2026-05-20 00:30' })
  addRecord(world, { ...card, passes: Infinity })
  expect(await phone.hoursOf('20')).toBe(5.5)
})

test('a punch takes one card of the month, and another only once that was sent back or voided', async () => {
  const { world, ...phone } = startDay()
  world.records = []
  phone.work('20', '08:30-17:30')
  world.now = () => timeOf('2026-05-21 08:00')
  const sendBack = (record: SavedRecord) => {
    const turn = turnsOf(world, record).find(isDue)
    const [start] = record.flow
    if (turn && start) reject(turn, start, '请写明原因')
  }
  expect(await phone.askForCard('20', 'start')).toBe(true)
  expect(await phone.askForCard('20', 'start')).toBe(false)
  for (const end of [sendBack, (record: SavedRecord) => repeal(world, record)]) {
    if (world.records[0]) end(world.records[0])
    expect(await phone.askForCard('20', 'start')).toBe(true)
    expect(await phone.askForCard('20', 'start')).toBe(false)
  }
  expect(await phone.askForCard('20', 'end')).toBe(true)
})

test('who joins a department works in the group that takes its newcomers', async () => {
  const { world } = startDay()
  const ids = world.departments.filter(({ companyId }) => companyId === QINGLING).map(({ id }) => id)
  const shift = newShift(world, '白班', '08:30-17:30')
  const people = [foreman]
  const groups = [newGroup(world, '原考勤组', people, shift), newGroup(world, '新考勤组', [], shift)]
  Object.assign(groups[1] ?? {}, { joinedBy: [ids[0]] })
  world.attendPlans = [{ companyId: QINGLING, from: '2026-01-01', groups, shifts: [shift], rules: [] }]
  const joined = async (depart_id = '') => {
    await createService(world).request('/service/other/api/depart/add_user', {
      method: 'POST',
      headers: { token: issueToken(world, DEMO_PEOPLE.master.id).token },
      body: JSON.stringify({ depart_id, user_ids: [foreman.id] }),
    })
    return groupOn(world, { userId: foreman.id, companyId: QINGLING }, dayIn(world, 0))?.group_name
  }
  expect(await joined(ids[1])).toBe('原考勤组')
  expect(await joined(ids[0])).toBe('新考勤组')
  expect(await joined(ids[1])).toBe('新考勤组')
})

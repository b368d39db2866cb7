import type {
  PunchKind,
  RepairApplication,
  RepairDay,
  RepairDetail,
  RepairRow,
  RepairShiftEntry,
} from '@/server/types'
import { periodTimes } from '../../../src/features/attendance/rules/periods.ts'
import { dateText, DAY, timeOf } from '../../../src/lib/time.ts'
import {
  currentMembership,
  objects,
  oneOf,
  paged,
  Refusal,
  text,
  type Answers,
  type Call,
} from '../../call.ts'
import type { World } from '../../world.ts'
import { departmentOf, findMembership } from '../companies/world.ts'
import { asCallTo, builtInRecords } from '../records/builtIn.ts'
import { viewRecord } from '../records/recordActions.ts'
import { START } from '../records/flowRoutes.ts'
import { isDue, STATUS, turnsOf } from '../records/runFlow.ts'
import type { SavedRecord } from '../records/world.ts'
import { dayRecord } from './dayRecords.ts'
import { groupOn, planOn, ruleOn, timedShift, type Member } from './days.ts'
import { cardOf, cardsOf, REPAIR } from './repairs.ts'

const LATEST = 31 * DAY
const FAULTS = { 1: '缺卡', 2: '迟到', 3: '早退' }

/** Only what was due already. */
function shiftList(world: World, member: Member, day: string): RepairShiftEntry[] {
  const { section = [], list } = dayRecord(world, member, day)
  return section.flatMap((period, index) => {
    const number = index + 1
    const due = periodTimes(day, period)
    const [start, end] = [list[`start${number}`], list[`end${number}`]]
    const entry = (type: PunchKind, time: string, r_type: keyof typeof FAULTS): RepairShiftEntry[] => {
      const dayName = dateText(due[type]) === day ? '' : '次日'
      const text = `第${number}次${type === 'start' ? '上班' : '下班'} ${dayName}${time} ${FAULTS[r_type]}`
      return due[type] <= world.now() ? [{ text, time, type, number, r_type }] : []
    }
    return [
      ...(!start || start.is_late ? entry('start', period.start_time, start ? 2 : 1) : []),
      ...(!end || end.is_early ? entry('end', period.end_time, end ? 3 : 1) : []),
    ]
  })
}

/** Those that count. A card that was voided or sent back leaves its place to another. */
function heldCards(world: World, member: Member): SavedRecord[] {
  const hasComeBack = (record: SavedRecord) =>
    turnsOf(world, record).some((turn) => isDue(turn) && turn.node.node_id === START.node_id)
  return cardsOf(world, member).filter((record) => record.status !== STATUS.voided && !hasComeBack(record))
}

const isFor =
  (day: string, { type, number }: RepairShiftEntry) =>
  (record: SavedRecord) => {
    const card = cardOf(record)
    return card.bukashijian.startsWith(day) && card.from_type === type && card.number === number
  }

function repairDay(world: World, member: Member, day: string): RepairDay {
  const today = dateText(world.now())
  const group = groupOn(world, member, today)
  const rules = planOn(world, member, today)?.rules ?? []
  const rule = rules.find(({ enable, group_ids }) => enable && group && group_ids.includes(group.id))
  const held = heldCards(world, member)
  const shift_list = shiftList(world, member, day)
  const used = held.filter(({ createdAt }) => dateText(createdAt).slice(0, 7) === today.slice(0, 7))
  const sur_num = Math.max(Number(rule?.max_times) - used.length, 0)
  const asked = shift_list.filter((entry) => held.some(isFor(day, entry)))
  const limit = rule ? `本月还可补卡${sur_num}次` : '没有适用的补卡规则，请联系管理员'
  return {
    repair: rule && { supply_types: rule.supply_types, sur_num },
    repair_text: [limit, ...asked.map((entry) => `${entry.text}已申请补卡`)].join('；'),
    shift: timedShift(world, member, day) ?? '',
    shift_list,
  }
}

const repairs = builtInRecords()

/** As strict as the phone, which shows all of this before it sends a card. */
function checkCard(call: Call): void {
  const { world, fields } = call
  const member = currentMembership(call)
  const day = text(call, 'bukashijian').slice(0, 10)
  const { repair, shift_list } = repairDay(world, member, day)
  oneOf(call, 'shenqingrenid', [member.userId])
  if (timeOf(dateText(world.now())) - timeOf(day) > LATEST) throw new Refusal('只能提交31个自然日内的补卡')
  const held = heldCards(world, member)
  const isCounted = held.some(({ id }) => id === fields.id)
  if (!repair || (!isCounted && !repair.sur_num)) throw new Refusal('本月可用补卡申请次数已用完')
  const entry = shift_list.find(({ type, number }) => type === fields.from_type && number === fields.number)
  if (!entry || entry.r_type !== fields.repair_type) throw new Refusal('该班次无需补卡')
  if (repair.supply_types.split(',')[entry.r_type - 1] !== '1')
    throw new Refusal('补卡规则不支持该类型的补卡')
  if (held.filter(isFor(day, entry)).some(({ id }) => id !== fields.id))
    throw new Refusal('该班次已申请补卡，请勿重复申请')
}

const isWithin = (value: string, range: unknown) => {
  const [start, end] = typeof range === 'string' ? (JSON.parse(range) as [number, number]) : [0, Infinity]
  return timeOf(value) >= start && timeOf(value) <= end
}

export const repairAnswers: Answers = {
  'GET /application/repair/index': (call) => ({
    data: repairDay(call.world, currentMembership(call), text(call, 'day')),
  }),

  'POST /application/repair/apply'(call) {
    checkCard(call)
    const tupian = objects(call, 'tupian').map((file) => text(file, 'id'))
    const start = { fqr: call.fields.shenqingren, faqirq: dateText(call.world.now()) }
    const fields = { ...call.fields, ...start, tupian, detail: {}, expedite_status: 0 }
    return repairs.save(asCallTo(REPAIR, { ...call, fields }))
  },

  'GET /application/repair/lists'(call) {
    const { bukaliyou = '', faqirq, bukashijian } = call.fields
    const rows = cardsOf(call.world, currentMembership(call)).map((record): RepairRow => {
      const { id, status, createdAt } = record
      return { ...cardOf(record), id, status, faqirq: dateText(createdAt) }
    })
    const found = rows.filter(
      (row) =>
        row.bukaliyou.includes(String(bukaliyou)) &&
        isWithin(row.faqirq, faqirq) &&
        isWithin(row.bukashijian, bukashijian),
    )
    return { data: paged(call, found) }
  },

  'POST /application/repair/delete': (call) => repairs.remove(asCallTo(REPAIR, call), 'id'),

  'GET /application/repair/detail'(call) {
    const { world } = call
    const id = text(call, 'id')
    const { data: values, flow, log, config } = viewRecord(asCallTo(REPAIR, call))
    const card = values.main as unknown as RepairApplication
    const applicant = { userId: card.shenqingrenid, companyId: currentMembership(call).companyId }
    const membership = findMembership(world, applicant.userId, applicant.companyId)
    const shown = {
      ...card,
      id,
      sn: `BK${id.padStart(6, '0')}`,
      depart: membership && departmentOf(world, membership)?.name,
      shift_text: ruleOn(world, applicant, card.bukashijian.slice(0, 10)),
    }
    const { expedite_status } = config
    return { data: { data: shown, flow, log, config: { expedite_status } } satisfies RepairDetail }
  },
}

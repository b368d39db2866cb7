// The cards that replace punches. They are records like all others, and go through their application's flow.
import type { ListedPunch, PunchKind } from '@/server/types'
import { DAY, SECOND, timeOf } from '../../../src/lib/time.ts'
import type { World } from '../../world.ts'
import type { Member } from './days.ts'
import { STATUS } from '../records/runFlow.ts'
import type { SavedRecord } from '../records/world.ts'

export const REPAIR_PAGE = '/pages/custom/checkingInRepair'

export interface RepairValues {
  /** The shift's day, and the time of the punch. */
  bukashijian: string
  section_time: string
  repair_type: 1 | 2 | 3
  from_type: PunchKind
  number: number
  /** The punch lies on the day after the shift's. */
  isNextDay: boolean
}

export const valuesOf = ({ main }: SavedRecord) => main as unknown as RepairValues

export function cardsOf(world: World, { userId, companyId }: Member): SavedRecord[] {
  const application = world.applications.find(
    (held) => held.companyId === companyId && held.custom_url === REPAIR_PAGE,
  )
  return world.records.filter((record) => record.userId === userId && record.ca_id === application?.ca_id)
}

/** Derived from the approved cards, so that a card that is voided or deleted takes its punch back. */
export function madeUpPunches(world: World, member: Member, day: string): Record<string, ListedPunch> {
  const approved = cardsOf(world, member).filter(
    (record) => record.status === STATUS.passed && valuesOf(record).bukashijian.startsWith(day),
  )
  return Object.fromEntries(
    approved.map((record) => {
      const { bukashijian, section_time, from_type, number, isNextDay } = valuesOf(record)
      const clock_time = (timeOf(bukashijian) + (isNextDay ? DAY : 0)) / SECOND
      const place = { address: '', latitude: 0, longitude: 0, type: 1 } as const
      const made = { user_id: member.userId, number, from_type, clock_time, section_time, ...place }
      return [`${from_type}${number}`, { ...made, is_late: 0, is_early: 0, is_repair: 1, bk_id: record.id }]
    }),
  )
}

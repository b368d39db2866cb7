// The cards that replace punches. They are records like all others, and go through their application's flow.
import type { ListedPunch, RepairApplication } from '@/server/types'
import { periodTimes } from '../../../src/features/attendance/rules/periods.ts'
import { DAY, SECOND, timeOf } from '../../../src/lib/time.ts'
import type { World } from '../../world.ts'
import { applicationCalled } from '../applications/world.ts'
import { STATUS } from '../records/runFlow.ts'
import type { SavedRecord } from '../records/world.ts'
import type { Member } from './days.ts'

export const REPAIR = '补卡申请'

export const cardOf = ({ main }: SavedRecord) => main as unknown as RepairApplication

/** The newest first. */
export function cardsOf(world: World, { userId, companyId }: Member): SavedRecord[] {
  const application = applicationCalled(world, companyId, REPAIR)
  return world.records.filter((record) => record.userId === userId && record.ca_id === application?.ca_id)
}

/** Derived from the approved cards, so that a card that is voided or deleted takes its punch back. */
export function madeUpPunches(world: World, member: Member, day: string): Record<string, ListedPunch> {
  const approved = cardsOf(world, member).filter(
    (record) => record.status === STATUS.passed && cardOf(record).bukashijian.startsWith(day),
  )
  return Object.fromEntries(
    approved.map((record) => {
      const { bukashijian, section_time, from_type, number, shift } = cardOf(record)
      const section = shift ? shift.section[number - 1] : undefined
      const made = timeOf(bukashijian)
      const due = section ? periodTimes(day, section)[from_type] : made
      const punch: ListedPunch = {
        user_id: member.userId,
        number,
        section_time,
        from_type,
        // The card names the shift's day for a time after midnight too.
        clock_time: (made + Math.round((due - made) / DAY) * DAY) / SECOND,
        address: '',
        latitude: 0,
        longitude: 0,
        type: 1,
        is_late: 0,
        is_early: 0,
        is_repair: 1,
        bk_id: record.id,
      }
      return [`${from_type}${number}`, punch]
    }),
  )
}

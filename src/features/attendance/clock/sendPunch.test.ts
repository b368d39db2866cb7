import { expect, test, vi } from 'vitest'
import { SECOND, timeOf } from '@/lib'
import type { ClockRecord } from '@/server'
import { startApp } from '@/testing'
import { duePunch } from '../rules/punches'
import { sendCompleted } from './sendPunch'
import type { Today } from './today'

const MADE = { user_id: '1', address: '', latitude: 30, longitude: 120, type: 2 } as const

function dayWith(shift_id: string, day: string) {
  const section = {
    ...{ id: 's', number: 1, start_time: '09:00', end_time: '18:00' },
    ...{ end_time_begin: `${day} 13:30:00`, end_time_after: `${day} 21:00:00` },
  }
  const shift = { id: shift_id, serious_late_time: 0, absent_time: 0, section: [section] }
  return { group: { id: 'g' }, shift, clock: [] } as unknown as Today
}

test('an end that is completed only after the end of work is in time', async () => {
  const at = (time: string) => timeOf(`2026-05-20 ${time}`) / SECOND
  const today = dayWith('1', '2026-05-20')
  const postObj = duePunch(today, { ...MADE, clock_time: at('17:59:00') }) as ClockRecord

  const app = await startApp()
  vi.setSystemTime(at('18:00:30') * SECOND)
  void sendCompleted({ postObj }, { outside_remark: '收工' }, today)
  expect(app.sent.map(({ body }) => body)).toMatchObject([
    { clock_time: at('18:00:30'), is_early: 0, outside_remark: '收工' },
  ])
})

test('a start that was never sent does not count for the next day, where that has another shift', async () => {
  const clock_time = timeOf('2026-05-20 09:15') / SECOND
  const postObj = duePunch(dayWith('1', '2026-05-20'), { ...MADE, clock_time }) as ClockRecord

  const app = await startApp()
  vi.setSystemTime(timeOf('2026-05-21 08:50'))
  void sendCompleted({ postObj }, {}, dayWith('2', '2026-05-21'))
  expect(app.sent).toEqual([])
})

import { expect, test, vi } from 'vitest'
import { SECOND, timeOf } from '@/lib'
import type { ClockRecord } from '@/server'
import { startApp } from '@/testing'
import { duePunch } from '../rules/punches'
import { sendCompleted } from './sendPunch'
import type { Today } from './today'

test('an end that is completed only after the end of work is in time', async () => {
  const day = '2026-05-20'
  const section = {
    ...{ id: 's', number: 1, start_time: '09:00', end_time: '18:00' },
    ...{ end_time_begin: `${day} 13:30:00`, end_time_after: `${day} 21:00:00` },
  }
  const shift = { id: '1', serious_late_time: 0, absent_time: 0, section: [section] }
  const today = { group: { id: 'g' }, shift, clock: [] } as unknown as Today
  const at = (time: string) => timeOf(`${day} ${time}`) / SECOND
  const made = { user_id: '1', address: '', latitude: 30, longitude: 120, type: 2 } as const
  const postObj = duePunch(today, { ...made, clock_time: at('17:59:00') }) as ClockRecord

  const app = await startApp()
  vi.setSystemTime(at('18:00:30') * SECOND)
  void sendCompleted({ postObj }, { outside_remark: '收工' }, today)
  expect(app.sent.map(({ body }) => body)).toMatchObject([
    { clock_time: at('18:00:30'), is_early: 0, outside_remark: '收工' },
  ])
})

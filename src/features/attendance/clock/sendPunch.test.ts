import { expect, test, vi } from 'vitest'
import { SECOND, timeOf } from '@/lib'
import type { ClockRecord } from '@/server'
import { startApp } from '@/testing'
import { duePunch } from '../rules/punches'
import { sendCompleted } from './sendPunch'
import type { Today } from './useToday'

const MADE = { user_id: '1', address: '', latitude: 30, longitude: 120, type: 2 } as const

function dayWith(shift_id: string, day: string) {
  const section = {
    ...{ id: 's', number: 1, start_time: '09:00', end_time: '18:00' },
    ...{ end_time_begin: `${day} 13:30:00`, end_time_after: `${day} 21:00:00` },
  }
  const shift = { id: shift_id, serious_late_time: 0, absent_time: 0, section: [section] }
  return { group: { id: 'g' }, shift, clock: [] } as unknown as Today
}

test.each([
  ['keeps the time of its tap', [], [{ clock_time: timeOf('2026-05-20 17:56') / SECOND, is_early: 1 }]],
  ['does not replace a later one from another phone', ['18:00'], []],
])('an early end whose reason is written until work has ended %s', async (_, ends, sent) => {
  const today = dayWith('1', '2026-05-20')
  const endAt = (time: string) =>
    duePunch(today, { ...MADE, clock_time: timeOf(`2026-05-20 ${time}`) / SECOND }) as ClockRecord

  const app = await startApp()
  vi.setSystemTime(timeOf('2026-05-20 18:01'))
  const postObj = endAt('17:56')
  void sendCompleted({ postObj, due: postObj }, {}, { ...today, clock: ends.map(endAt) })
  expect(app.sent.map(({ body }) => body)).toMatchObject(sent)
})

test('whoever has stayed until work has ended does not leave early, though the pop-up is open since noon', async () => {
  const today = dayWith('1', '2026-05-20')
  const clock_time = timeOf('2026-05-20 14:00') / SECOND
  const postObj = duePunch(today, { ...MADE, type: 1, clock_time }) as ClockRecord

  const app = await startApp()
  vi.setSystemTime(timeOf('2026-05-20 18:01'))
  void sendCompleted({ postObj, due: postObj }, {}, today)
  expect(app.sent).toEqual([])
})

test.each([
  ['the next day, where that has another shift', '2026-05-21 08:50', dayWith('2', '2026-05-21')],
  ['today, where the clock was fast and has been set right', '2026-05-20 08:50', dayWith('1', '2026-05-20')],
])('a late start that was never sent does not count for %s', async (_, now, today) => {
  const clock_time = timeOf('2026-05-20 09:15') / SECOND
  const postObj = duePunch(dayWith('1', '2026-05-20'), { ...MADE, clock_time }) as ClockRecord

  const app = await startApp()
  vi.setSystemTime(timeOf(now))
  void sendCompleted({ postObj, due: postObj }, {}, today)
  expect(app.sent).toEqual([])
})

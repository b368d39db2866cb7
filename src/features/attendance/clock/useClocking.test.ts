import { expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { device } from '@/device'
import { SECOND, timeOf } from '@/lib'
import { definePages, relaunch } from '@/shell'
import { settle, startApp } from '@/testing'
import CheckingIn from '../pages/custom/checkingIn.vue'

test('an end that was missed can still be added after the last period', async () => {
  const day = '2026-05-20'
  const site = { title: '', address: '', longitude: 120, latitude: 30, offset: 100 }
  const section = {
    ...{ id: 's', number: 1, start_time: '09:00', end_time: '18:00' },
    ...{ end_time_begin: `${day} 13:30:00`, end_time_after: `${day} 21:00:00` },
  }
  const start = {
    section_id: 's',
    number: 1,
    from_type: 'start',
    clock_time: timeOf(`${day} 08:50`) / SECOND,
  }
  const shift = { id: '1', section_type: 1, serious_late_time: 0, absent_time: 0, section: [section] }
  const today = { group: { id: 'g', group_name: '组', location: [site] }, shift, clock: [start] }
  const punches: unknown[] = []

  const app = await startApp()
  async function answerAll() {
    for (let turn = 0; turn < 3; turn++) {
      await settle()
      for (const request of app.sent.splice(0)) {
        if (request.url.endsWith('/clock')) punches.push(request.body)
        await request.answer({ code: 1, msg: '打卡成功', data: today })
      }
    }
  }
  vi.setSystemTime(timeOf(`${day} 21:30`))
  vi.spyOn(device, 'isPositionAllowed').mockResolvedValue(true)
  vi.spyOn(device, 'getPosition').mockResolvedValue(site)
  definePages({ 'pages/custom/checkingIn': { settings: {}, component: CheckingIn as Component } })
  relaunch('pages/custom/checkingIn')
  await answerAll()
  await app.tap('更新打卡')
  await answerAll()
  // The pop-up's button says the same.
  await app.tap('更新打卡')
  await answerAll()
  expect(punches).toMatchObject([{ number: 1, from_type: 'end', is_early: 0 }])
})

import { expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { device, type Position } from '@/device'
import { delay, MINUTE, SECOND, timeOf } from '@/lib'
import { definePages, relaunch } from '@/shell'
import { settle, startApp } from '@/testing'
import CheckingIn from '../pages/custom/checkingIn.vue'

const SITE = { title: '', address: '', longitude: 120, latitude: 30, offset: 100 }
const HOME = { longitude: 121, latitude: 31 }

function dayWith(day: string, clock: unknown[] = []) {
  const section = {
    ...{ id: 's', number: 1, start_time: '09:00', end_time: '18:00' },
    ...{ end_time_begin: `${day} 13:30:00`, end_time_after: `${day} 21:00:00` },
  }
  const shift = { id: '1', section_type: 1, serious_late_time: 0, absent_time: 0, section: [section] }
  return { group: { id: 'g', group_name: '组', location: [SITE] }, shift, clock }
}

async function openClock(time: string, position: Position = SITE) {
  const app = await startApp()
  const punches: unknown[] = []
  vi.setSystemTime(timeOf(time))
  vi.spyOn(device, 'findPositionFault').mockResolvedValue(undefined)
  vi.spyOn(device, 'getPosition').mockResolvedValue(position)
  definePages({ 'pages/custom/checkingIn': { settings: {}, component: CheckingIn as Component } })
  relaunch('pages/custom/checkingIn')

  async function answerAll(today: object) {
    for (let turn = 0; turn < 3; turn++) {
      await settle()
      for (const request of app.sent.splice(0)) {
        if (request.url.endsWith('/clock')) punches.push(request.body)
        await request.answer({ code: 1, msg: '打卡成功', data: today })
      }
    }
  }
  /** The map service knows the address. */
  async function answerLookups() {
    for (const request of app.sent.filter(({ url }) => url.includes('regeo')))
      await request.answer(JSON.stringify({ regeocode: { formatted_address: '工地' } }))
  }
  return { app, punches, answerAll, answerLookups }
}

test('an end that was missed can still be added after the last period', async () => {
  const clock_time = timeOf('2026-05-20 08:50') / SECOND
  const today = dayWith('2026-05-20', [{ section_id: 's', number: 1, from_type: 'start', clock_time }])
  const { app, punches, answerAll } = await openClock('2026-05-20 21:30')
  await answerAll(today)
  await app.tap('更新打卡')
  await answerAll(today)
  // The pop-up's button says the same.
  await app.tap('更新打卡')
  await answerAll(today)
  expect(punches).toMatchObject([{ number: 1, from_type: 'end', is_early: 0 }])
})

test('a tap on the next day clocks in, though the phone has not got the new day yet', async () => {
  const { app, punches, answerAll } = await openClock('2026-05-20 18:05')
  await answerAll(dayWith('2026-05-20'))
  vi.setSystemTime(timeOf('2026-05-21 08:50'))
  await vi.advanceTimersByTimeAsync(SECOND)
  expect(app.sent.splice(0)).not.toEqual([])
  await app.tap('打卡08:50:01')
  await answerAll(dayWith('2026-05-21'))
  expect(punches).toMatchObject([{ from_type: 'start', clock_time: timeOf('2026-05-21 08:50:01') / SECOND }])
})

test('a tap that has waited for the day until the next morning does not count', async () => {
  const { app, punches, answerAll } = await openClock('2026-05-20 08:50')
  await settle()
  await app.tap('打卡08:50:00')
  vi.setSystemTime(timeOf('2026-05-21 08:50'))
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toEqual([])
})

test('a phone that is a day behind changes nothing about yesterday', async () => {
  const { app, punches, answerAll } = await openClock('2026-05-19 18:05')
  await answerAll(dayWith('2026-05-20'))
  await app.tap('上班打卡18:05:00')
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toEqual([])
  expect(app.toast()).toContain('手机日期')
})

/** A search takes so long, finds nothing, or gets stuck or fails when the app is hidden. */
type Search = number | 'fails' | 'sticks' | 'gives up'

/** Opens the page at home, and wakes the phone up on the site. */
async function wakeUpOnSite(...searches: Search[]) {
  const { app, punches, answerAll, answerLookups } = await openClock('2026-05-20 07:00', HOME)
  const getPosition = vi.spyOn(device, 'getPosition')
  const isHidden = vi.spyOn(document, 'hidden', 'get')
  function turn(hidden: boolean) {
    isHidden.mockReturnValue(hidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  await answerAll(dayWith('2026-05-20'))
  turn(true)
  vi.setSystemTime(timeOf('2026-05-20 08:50'))
  getPosition.mockImplementation(async () => {
    const search = searches.shift()
    if (search === 'sticks') await new Promise(() => undefined)
    if (search === 'gives up')
      await new Promise((resolve) => document.addEventListener('visibilitychange', resolve, { once: true }))
    if (typeof search === 'string') throw new Error('No position')
    await delay(search ?? 0)
    return SITE
  })
  turn(false)
  await vi.advanceTimersByTimeAsync(SECOND)
  await answerAll(dayWith('2026-05-20'))
  return { app, punches, answerAll, answerLookups, turn }
}

const punchAt = (time: string) => ({
  ...{ from_type: 'start', type: 1, longitude: SITE.longitude },
  clock_time: timeOf(`2026-05-20 ${time}`) / SECOND,
})

test.each<[string, Search[]]>([
  ['waits for the new position, however slow the phone is', [25 * SECOND]],
  ['looks for the position again if the phone has not found it', ['fails', 3 * SECOND]],
])('the first tap after a walk to the site %s', async (_, searches) => {
  const { app, punches, answerAll } = await wakeUpOnSite(...searches)
  await app.tap('外勤打卡08:50:01')
  await vi.advanceTimersByTimeAsync(25 * SECOND)
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toMatchObject([punchAt('08:50:01')])
})

test('a tap does not count for the last position if the phone finds no new one, and the next tap works', async () => {
  const { app, punches, answerAll } = await wakeUpOnSite('fails', 'fails')
  await app.tap('外勤打卡08:50:01')
  expect(app.toast()).toBe('定位失败，请重试!')
  await vi.advanceTimersByTimeAsync(SECOND)
  await app.tap('外勤打卡08:50:02')
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toMatchObject([punchAt('08:50:02')])
})

test.each<Search>(['sticks', 'gives up'])(
  'a tap outlasts a look at another app, also where the search %s then',
  async (search) => {
    const { app, punches, answerAll, turn } = await wakeUpOnSite(search, 3 * SECOND)
    await app.tap('外勤打卡08:50:01')
    turn(true)
    await vi.advanceTimersByTimeAsync(20 * SECOND)
    turn(false)
    await vi.advanceTimersByTimeAsync(10 * SECOND)
    await answerAll(dayWith('2026-05-20'))
    expect(punches).toMatchObject([punchAt('08:50:01')])
  },
)

function findNothing(search: number) {
  vi.spyOn(device, 'getPosition').mockImplementation(async () => {
    await delay(search * SECOND)
    throw new Error('No position')
  })
}

test.each([
  ['counts for the position at the gate', SITE, 3, 0, true],
  ['does not wait for the end of a long search', SITE, 3, 20, true],
  ['does not count for a position that is too old', SITE, 6, 20, false],
  ['does not count for a position on the way to the site', HOME, 3, 20, false],
])('a tap where the phone finds nothing %s', async (_, last, minutes, search, counts) => {
  const { app, punches, answerAll } = await openClock('2026-05-20 08:40', last)
  await answerAll(dayWith('2026-05-20'))
  findNothing(search)
  await vi.advanceTimersByTimeAsync(minutes * MINUTE)
  await answerAll(dayWith('2026-05-20'))
  await app.tap(`${last === SITE ? '上班' : '外勤'}打卡08:4${minutes}:00`)
  const toasts: string[] = []
  async function wait(seconds: number) {
    for (let second = 0; second < seconds; second++) {
      toasts.push(app.toast())
      await vi.advanceTimersByTimeAsync(SECOND)
      await answerAll(dayWith('2026-05-20'))
    }
  }
  await wait(6)
  expect(punches).toMatchObject(counts ? [punchAt(`08:4${minutes}:00`)] : [])
  await wait(20)
  expect(toasts.includes('定位失败，请重试!')).toBe(!counts)
})

test('a tap where the phone finds nothing counts, though the day could not be loaded at the gate', async () => {
  const { app, punches, answerAll } = await openClock('2026-05-20 08:40')
  await settle()
  findNothing(20)
  await app.last().fail()
  await app.tap('确认')
  await vi.advanceTimersByTimeAsync(3 * MINUTE)
  await app.last().fail()
  app.sent.length = 0
  await app.tap('打卡08:43:00')
  await answerAll(dayWith('2026-05-20'))
  await vi.advanceTimersByTimeAsync(6 * SECOND)
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toMatchObject([punchAt('08:43:00')])
})

test('a tap at the gate counts there, though the phone was still on the way 20 seconds ago', async () => {
  const { app, punches, answerAll } = await openClock('2026-05-20 08:50', HOME)
  await answerAll(dayWith('2026-05-20'))
  vi.spyOn(device, 'getPosition').mockResolvedValue(SITE)
  await vi.advanceTimersByTimeAsync(20 * SECOND)
  await app.tap('外勤打卡08:50:20')
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toMatchObject([punchAt('08:50:20')])
})

test('a tap on the site counts there, though its user has left before the day is loaded', async () => {
  const { app, punches, answerAll, answerLookups } = await openClock('2026-05-20 08:50')
  await settle()
  await app.tap('打卡08:50:00')
  await vi.advanceTimersByTimeAsync(SECOND)
  await answerLookups()
  vi.spyOn(device, 'getPosition').mockResolvedValue(HOME)
  await vi.advanceTimersByTimeAsync(40 * SECOND)
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toMatchObject([{ ...punchAt('08:50:00'), address: '工地' }])
})

/** Gives the searches that begin from now on. Each ends when it is called. */
function holdSearches() {
  const searches: ((position: Position) => void)[] = []
  vi.spyOn(device, 'getPosition').mockImplementation(() => new Promise((tell) => searches.push(tell)))
  return searches
}

test('a phone in a pocket looks for no position', async () => {
  const { turn } = await wakeUpOnSite()
  const searches = holdSearches()
  turn(true)
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(searches).toHaveLength(0)
  turn(false)
  expect(searches).toHaveLength(1)
})

test('a phone that was locked during a search does not tell hours later that its user is still on the site', async () => {
  const { app, punches, answerAll } = await openClock('2026-05-20 17:00')
  await answerAll(dayWith('2026-05-20'))
  const searches = holdSearches()
  await vi.advanceTimersByTimeAsync(30 * SECOND)
  vi.setSystemTime(timeOf('2026-05-20 18:05'))
  searches[0]?.(SITE)
  await vi.advanceTimersByTimeAsync(SECOND)
  await app.tap('下班打卡18:05:01')
  await answerAll(dayWith('2026-05-20'))
  expect([punches, searches.length]).toEqual([[], 2])
})

test('a tap counts for the position that the phone has just found, though a search from before its sleep ends last', async () => {
  const { app, punches, answerAll, turn } = await wakeUpOnSite()
  const searches = holdSearches()
  await vi.advanceTimersByTimeAsync(30 * SECOND)
  turn(true)
  vi.setSystemTime(timeOf('2026-05-20 08:58'))
  turn(false)
  for (const tell of searches.reverse()) {
    tell(SITE)
    await settle()
  }
  await vi.advanceTimersByTimeAsync(SECOND)
  await app.tap('上班打卡08:58:01')
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toMatchObject([punchAt('08:58:01')])
})

test('a punch right after a walk to the site has the address of the site', async () => {
  const { app, punches, answerAll, answerLookups } = await wakeUpOnSite(3 * SECOND)
  await app.tap('外勤打卡08:50:01')
  await vi.advanceTimersByTimeAsync(3 * SECOND)
  await answerLookups()
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toMatchObject([{ ...punchAt('08:50:01'), address: '工地' }])
})

test('a late punch has its address, though its user has tapped before the phone knew it', async () => {
  const { app, punches, answerAll, answerLookups } = await openClock('2026-05-20 09:20')
  await answerAll(dayWith('2026-05-20'))
  await app.tap('上班打卡09:20:00')
  await vi.advanceTimersByTimeAsync(SECOND)
  await answerLookups()
  await app.tap('迟到打卡')
  await answerAll(dayWith('2026-05-20'))
  expect(punches).toMatchObject([{ ...punchAt('09:20:00'), address: '工地' }])
})

test('a search that fails while a punch is on its way does not look like the failure of that punch', async () => {
  const { app, answerAll } = await openClock('2026-05-20 08:50')
  await answerAll(dayWith('2026-05-20'))
  findNothing(10)
  await app.tap('上班打卡08:50:00')
  for (let second = 0; second < 50; second++) {
    await vi.advanceTimersByTimeAsync(SECOND)
    expect(app.toast()).not.toBe('定位失败，请重试!')
  }
})

// Hours later, the phone may be elsewhere, and its user waits for another punch.
test.each([
  ['counts at its own time', '2026-05-20 08:50:40', [punchAt('08:50:01')]],
  ['does not count in the evening', '2026-05-20 18:05', []],
  ['does not count for the next day', '2026-05-21 08:20', []],
])('a tap on a phone that sleeps before it has found its position %s', async (_, wakesUpAt, expected) => {
  const { app, punches, answerAll } = await wakeUpOnSite(5 * SECOND)
  await app.tap('外勤打卡08:50:01')
  vi.setSystemTime(timeOf(wakesUpAt))
  await vi.advanceTimersByTimeAsync(5 * SECOND)
  await answerAll(dayWith(wakesUpAt.slice(0, 10)))
  expect(punches).toMatchObject(expected)
})

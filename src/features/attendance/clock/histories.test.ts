// Random days of somebody who clocks in over a bad network, with a second phone and a restless manager. HISTORIES=20000 lets it
// run longer, and FIRST_SEED=17 begins with the history that has failed.
import { expect, onTestFinished, test, vi } from 'vitest'
import type { Component } from 'vue'
import { device, type Position } from '@/device'
import { clockText, dateText, delay, HOUR, MINUTE, SECOND, wholeSeconds, timeOf } from '@/lib'
import type { AttendToday, ClockRecord, OwnGroup, TodayShift } from '@/server'
import { definePages, pressBack, readSavedPages, reopen, savePages, setOwnerFinder } from '@/shell'
import { useSessionStore } from '@/store'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import CheckingIn from '../pages/custom/checkingIn.vue'
import CheckingInOut from '../pages/custom/checkingInOut.vue'
import { duePunch, isSameTurn, popTitleOf } from '../rules/punches'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 15)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
/** What can happen to a punch that is sent. On a good network, it is one of the first three. */
const FATES = ['answered', 'answered', 'unanswered', 'silent', 'refused', 'lost', 'late', 'late'] as const
/** What is on its way has arrived by then. */
const LATEST = 20 * SECOND
const START = '2026-05-20 07:40'
const SITE = { title: '', address: '', longitude: 120, latitude: 30, offset: 100 }
const CLOCK = { path: 'pages/custom/checkingIn', query: {} } as const
const AWAY = { longitude: 121, latitude: 31 }
const GROUP = { id: 'g', group_name: '组', location: [SITE], enable_outside_check: 1 } as OwnGroup

/** A morning and an afternoon, which a manager moves by some minutes. */
function shiftOn(day: string, id: number): TodayShift {
  const at = (hour: number) => timeOf(`${day} 00:00`) + hour * HOUR + (id % 4) * 10 * MINUTE
  const section = [at(8), at(13)].map((start, index) => ({
    id: `${id}#${index}`,
    number: index + 1,
    start_time: clockText(start),
    end_time: clockText(start + 4 * HOUR),
    end_time_begin: `${day} ${clockText(start + 2 * HOUR)}`,
    end_time_after: `${day} ${index ? '23:59:59' : clockText(start + 4.5 * HOUR)}`,
  }))
  return { id: String(id), serious_late_time: 30, absent_time: 120, section } as TodayShift
}

async function playHistory(seed: number): Promise<void> {
  const draw = drawFrom(seed)
  const steps: string[] = []
  const log = (text: string) => void steps.push(`${clockText(Date.now(), true)} ${text}`)
  const about = () => `FIRST_SEED=${seed}\n${steps.join('\n')}`
  let [shiftId, isLineWeak, isAway, isIndoors] = [0, draw(2) === 0, false, false]
  /** Where the user has been, and since when. */
  const stays = [{ place: SITE as Position, since: timeOf(START) }]
  let held: ClockRecord[] = []
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false)
  const givesUp = draw(2) === 0
  let hides = 0
  /** What the phone has sent last. */
  let last: ClockRecord | undefined

  function today() {
    const day = dateText(Date.now())
    const clock = held.filter(({ clock_time }) => dateText(clock_time * SECOND) === day)
    return { group: GROUP, shift: shiftOn(day, shiftId), clock } satisfies AttendToday
  }

  /** The punch that a phone would send if it knew everything that the server has. */
  const due = (user_id = '', clock_time = wholeSeconds(Date.now()) / SECOND) =>
    duePunch(today(), { ...SITE, user_id, clock_time, type: 1 })

  /** Where a tap at this time may be placed. It waits up to five minutes for its position. On the site, an older one counts. */
  const placesAt = (time: number) =>
    stays.flatMap(({ place, since }, index) => {
      const until = stays[index + 1]?.since ?? Infinity
      const longestAge = (place === SITE ? 5 : 3) * MINUTE
      return since <= time + 5 * MINUTE && until >= time - longestAge ? [place.longitude] : []
    })

  /** Stores a punch. A start must not be stored twice, and a late or early punch must not replace one in time. */
  function take(punch: ClockRecord): void {
    const earlier = held.filter((one) => isSameTurn(one, punch))
    const isReplaced = (one: ClockRecord) =>
      one.user_id === punch.user_id
        ? punch.from_type === 'start' || one.clock_time > punch.clock_time
        : one.shift_id === punch.shift_id && popTitleOf(punch) && !popTitleOf(one)
    expect(earlier.filter(isReplaced), about()).toEqual([])
    expect(punch.shift?.section[0]?.end_time_begin, about()).toContain(dateText(punch.clock_time * SECOND))
    if (punch.user_id !== 'other')
      expect(placesAt(punch.clock_time * SECOND), about()).toContain(punch.longitude)
    held = [...held, punch]
  }

  async function answer({ url, body, ...request }: SentRequest): Promise<void> {
    if (!url.endsWith('/clock')) {
      const isLost = !url.endsWith('/index') || (isLineWeak && draw(2) === 0)
      return isLost ? request.fail() : request.answer({ code: 1, data: structuredClone(today()) })
    }
    const punch = (last = body as ClockRecord)
    const fate = FATES[draw(isLineWeak ? FATES.length : 3)] ?? 'lost'
    log(`${punch.from_type}${punch.number} of ${clockText(punch.clock_time * SECOND, true)}: ${fate}`)
    if (fate === 'refused' || punch.shift_id !== today().shift.id) return request.answer({ code: 0, msg: '' })
    if (fate === 'late') setTimeout(() => take(punch), draw(20) * SECOND)
    else if (fate !== 'lost') take(punch)
    if (fate === 'answered') await request.answer({ code: 1, msg: '打卡成功' })
    else if (fate !== 'silent') await request.fail()
  }

  const isMasked = () => document.querySelector('.mask') !== null

  /** Whoever reads that a punch may have arrived looks after it before they tap again. */
  async function readDialogs(): Promise<void> {
    for (const text of app.dialogs()) {
      log(text)
      await app.tap('确认')
      if (text.includes('可能')) await vi.advanceTimersByTimeAsync(LATEST)
    }
  }

  /** Waits until the page takes taps again, or the user loses patience. Gives whether the page has told of a success. */
  async function wait(): Promise<boolean> {
    let isTold = false
    do {
      await settle()
      for (const request of app.sent.splice(0)) await answer(request)
      await readDialogs()
      isTold ||= /^(打卡|提交)成功$/.test(app.toast())
      await vi.advanceTimersByTimeAsync(SECOND)
    } while (isMasked() && draw(30) > 0)
    return isTold
  }

  async function pause(): Promise<void> {
    while (app.sent.length > 0) await wait()
    await vi.advanceTimersByTimeAsync(LATEST)
  }

  const find = (selector: string) =>
    [...document.querySelectorAll('[data-page]')].at(-1)?.querySelectorAll<HTMLElement>(selector) ?? []
  const remark = () => find('textarea')[0] as HTMLTextAreaElement | undefined
  /** Which punch the page for outside ones is about to send. */
  const row = () => find('.place + .place span')[0]?.textContent

  /** The buttons that send or begin a punch. An open pop-up covers all others. */
  function findButtons(): HTMLElement[] {
    const pop = [...find('.van-popup:not(.leaving, [style*="display: none"]) .confirm')]
    const isPunch = /^(..)?打卡\d\d:|\d 外勤打卡$/
    return pop[0] ? pop : [...find('button')].filter((one) => isPunch.test(one.textContent.trim()))
  }

  /** The punch that the user is completing, with its remark. */
  function begun() {
    const title = row() ?? findButtons().find((one) => one.matches('.confirm'))?.textContent
    return title && [title, remark()?.value]
  }

  /** Taps a button, and checks that the server gets the punch that the button has named. */
  async function tap(button: HTMLElement): Promise<void> {
    const text = row() ?? button.textContent.trim()
    const isCompleted = text === row() || button.matches('.confirm')
    const [before, lastThen, dueThen, area] = [held, last, due(), isCompleted ? remark() : undefined]
    const typed = String(steps.length)
    if (area) area.value = typed
    for (const event of ['input', 'blur']) area?.dispatchEvent(new Event(event))
    log(`tap ${text}`)
    vi.advanceTimersByTime(1)
    button.click()
    const isTold = await wait()
    // The place is judged by where the phone is, however long ago it has found its position.
    if (!isCompleted && row()) expect(placesAt(Date.now()), about()).toContain(AWAY.longitude)
    const isLast = ({ clock_time }: ClockRecord) => clock_time === last?.clock_time
    const isKnown = !isMasked() && !isLineWeak && last !== lastThen && held.some(isLast)
    // A tap that has sent nothing may see the success of a punch whose page was left.
    if ((!isTold && !isKnown) || (!isCompleted && last === lastThen)) return

    expect([isTold, ...held.filter(isLast)], about()).toEqual([true, last])
    // Tapped on the way to the site, "外勤打卡" may send a start or an end at once.
    const isNamed = !/^(外勤)?打卡/.test(text)
    if (isNamed) expect(last?.from_type, about()).toBe(/^(上班|迟到|旷工)/.test(text) ? 'start' : 'end')
    // If an earlier try had arrived, the server has the remark of that try.
    if (!isCompleted || before.some(isLast)) return
    expect(last?.outside_remark, about()).toBe(typed)
    expect(isSameTurn(last, dueThen), about()).toBe(true)
  }

  /** What a button sends is still on its way when something happens to the phone. */
  async function tapInHaste(): Promise<void> {
    const buttons = findButtons()
    const button = buttons[draw(buttons.length * 2)]
    if (!button || isMasked()) return
    log(`tap ${button.textContent.trim()} in haste`)
    vi.advanceTimersByTime(1)
    button.click()
    await settle()
  }

  /** Timers do not notice, as in a phone that was locked. */
  async function passTime(): Promise<void> {
    vi.setSystemTime(Date.now() + draw([5, 20, 300][draw(3)] ?? 0) * MINUTE)
    await vi.advanceTimersByTimeAsync(SECOND)
  }

  function turn(hidden: boolean) {
    if (hidden) hides++
    isHidden.mockReturnValue(hidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }

  const deeds: Record<string, () => unknown> = {
    walk: () => {
      isAway = !isAway
      isIndoors = false
      stays.push({ place: isAway ? AWAY : SITE, since: Date.now() })
    },
    /** Where the phone finds nothing. */
    goIn: () => (isIndoors = true),
    /** A look at another app. */
    hide: async () => {
      await tapInHaste()
      turn(true)
      await vi.advanceTimersByTimeAsync(draw(20) * SECOND)
      turn(false)
    },
    changeLine: () => (isLineWeak = !isLineWeak),
    changeShift: () => (shiftId += draw(2)),
    goBack: async () => {
      await readDialogs()
      if (pressBack('key')) await wait()
    },
    punchElsewhere: async () => {
      // No phone can know of what another one sends meanwhile.
      await pause()
      // Never in the same second.
      const punch = due('other', wholeSeconds(Date.now()) / SECOND - 0.5)
      if (punch) take(punch)
    },
    endApp: async () => {
      await tapInHaste()
      const before = begun()
      savePages()
      useSessionStore().restarts++
      await pause()
      // A tap that was still waiting for the position has ended with the app.
      app.sent.splice(0)
      const saved = JSON.stringify(readSavedPages('1'))
      const isKept = draw(5) > 0
      if (!isKept) localStorage.clear()
      reopen(readSavedPages('1')[0]?.pages ?? [CLOCK])
      await wait()
      const hasArrived = held.some(({ clock_time }) => saved.includes(String(clock_time)))
      if (before && isKept && !hasArrived) expect(begun(), about()).toEqual(before)
    },
    sleep: async () => {
      await pause()
      await passTime()
    },
    /** The phone freezes the page while a punch is on its way. */
    freeze: async () => {
      await tapInHaste()
      const cut = app.sent.splice(0)
      const punches = cut.filter(({ url }) => url.endsWith('/clock')).map(({ body }) => body as ClockRecord)
      for (const punch of punches) {
        last = punch
        const isTaken = draw(2) === 0 && punch.shift_id === today().shift.id
        log(`${punch.from_type}${punch.number}: ${isTaken ? 'taken' : 'lost'} before the freeze`)
        if (isTaken) take(punch)
      }
      await passTime()
      for (const request of cut) await request.fail()
    },
  }

  const app = await startApp()
  vi.setSystemTime(timeOf(START))
  vi.spyOn(device, 'findPositionFault').mockResolvedValue(undefined)
  vi.spyOn(device, 'getPosition').mockImplementation(async () => {
    const [search, hidesThen] = [(isIndoors ? 15 : draw(2) * draw(20)) * SECOND, hides]
    await delay(search)
    // When the app is hidden, some phones give up, and some never answer.
    if (hides > hidesThen && !givesUp) await new Promise(() => undefined)
    if (hides > hidesThen || search > 10 * SECOND) throw new Error('No position')
    return isAway ? AWAY : SITE
  })
  onTestFinished(() => setOwnerFinder(() => undefined))
  setOwnerFinder(() => ({ user: '1', company: { id: '', name: '' } }))
  definePages({
    'pages/custom/checkingIn': { settings: {}, component: CheckingIn as Component },
    'pages/custom/checkingInOut': { settings: {}, component: CheckingInOut as Component },
  })
  reopen([CLOCK])
  await wait()
  for (let step = 0; step < 40; step++) {
    const buttons = findButtons()
    const button = buttons[draw(buttons.length)]
    const [name, act] = Object.entries(deeds)[Math.min(draw(13), 9)] ?? []
    if (button && !isMasked() && draw(2) === 0) await tap(button)
    else {
      log(name ?? '')
      await act?.()
      if (draw(3) > 0) await wait()
    }
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: what is told as punched is there, once, and as the button said',
  playHistory,
)

// When a form's script runs, and what becomes of what it does. A run sets the script's listeners. Until the next run, the script
// then hears of what the user does, and of its own timers. On a weak line, all of this comes late. So what the user does is
// kept until the script has heard it, and what was typed meanwhile stands against what the script writes.
import type { Ref } from 'vue'
import { reportUnhandled } from '@/server'
import type { PendingWork } from '../pendingWork'
import { inputKey, type Mirror } from './mirror'
import type { Effects, RealmState, Task } from './protocol'
import { startScriptWorker, type ScriptWorker } from './scriptWorker'

/** In ms. A keystroke is painted before its script hears of it. */
const EVENT_DELAY = 12
/** A save waits for so many timers in a row. After that, the script is taken to be polling, and its timers slow down. */
const AWAITED_TICKS = 10
const POLLING_DELAY = 250

/** What the user did, such as "input" or "blur", and the key of the cell in whose input they did it. */
export type UserEvent = [type: string, cellKey: string]

/** What a script has still to do. Another runner can take it over, as after a reload. */
export interface ScriptBacklog {
  /** A run is still to come, or something else that only a run makes good. */
  isRunDue: boolean
  unheard: UserEvent[]
}

// All runners count together: the rows of a page that was left may still be computed while they are typed in anew.
let keystrokes = 0
/** For each input, the number of the last keystroke there. */
const typedAt = new Map<string, number>()

export function createScriptRunner(script: string, mirror: Readonly<Ref<Mirror>>, work: PendingWork) {
  // Started at once, so that it is warm for the first run.
  let worker: ScriptWorker | undefined = startScriptWorker()
  let queue: Promise<unknown> = Promise.resolve()
  let realm: RealmState | undefined
  /** How many of the script's timers have run since it last ran or heard of the user. */
  let ticks = 0
  let pollingTimer: ReturnType<typeof setTimeout> | undefined
  /** Whether a run is still to come. It is "owed" if the interpreter could not be fetched. */
  let state: 'new' | 'queued' | 'idle' | 'owed' | 'ended' = 'new'
  /** The number of the last keystroke before the run was asked for. */
  let runAskedAt = 0
  /** How many runs were asked for, and how many of these are past. What the user does waits for those asked for before. */
  let askedRuns = 0
  let pastRuns = 0
  /** What the user did and the script has not heard yet. `asked` is missing while the keystroke is being painted. */
  const unheard: { event: UserEvent; asked?: { at: number; runs: number } }[] = []

  function apply({ writes, clicks }: Effects, seen: Mirror, during: Task['kind'], askedAt: number): void {
    const present = mirror.value
    for (const [key, value] of writes) {
      const node = present.get(key)
      const isTypedSince = node?.value !== seen.get(key)?.value || (typedAt.get(key) ?? 0) > askedAt
      if (isTypedSince) worker?.tellAgain(key)
      else node?.write?.(value, during)
    }
    for (const key of clicks) present.get(key)?.click?.()
  }

  function planNextTick(): void {
    clearTimeout(pollingTimer)
    work.cancel(planNextTick)
    if (realm?.nextTimer === undefined) return
    function tick() {
      const askedAt = keystrokes
      // While a slow phone told the script of keystrokes, an earlier tick may have waited, too.
      enqueue(() => (realm?.nextTimer === undefined ? undefined : ask({ kind: 'tick' }, askedAt)))
    }
    if (realm.isUnfinished && ticks < AWAITED_TICKS) work.later(planNextTick, realm.nextTimer, tick)
    else pollingTimer = setTimeout(tick, Math.min(Math.max(realm.nextTimer, POLLING_DELAY), 2 ** 30))
  }

  function dropWorker(): void {
    worker?.end()
    worker = realm = undefined
    planNextTick()
  }

  /** Has the script do one thing, and writes into the form what comes of it. */
  async function ask(task: Task, askedAt: number): Promise<void> {
    const seen = mirror.value
    const reply = (await worker?.call(task, seen)) ?? 'stopped'
    if (reply === 'stopped') return dropWorker()
    realm = reply
    ticks = task.kind === 'tick' ? ticks + 1 : 0
    apply(reply, seen, task.kind, askedAt)
    planNextTick()
  }

  async function runNow(number: number): Promise<void> {
    // A run ends the timers of the one before. As before a save, what they were to compute comes first.
    while (realm?.isUnfinished && ticks < AWAITED_TICKS) await ask({ kind: 'tick' }, keystrokes)
    if (state === 'ended') return
    const asked = (worker ??= startScriptWorker())
    const readiness = await asked.readiness
    if (asked !== worker) return
    state = ({ ready: 'idle', unreachable: 'owed', unusable: 'ended' } as const)[readiness]
    if (state !== 'owed') pastRuns = number
    if (readiness !== 'ready') return dropWorker()
    await ask({ kind: 'run', script }, runAskedAt)
    await tellUnheard()
  }

  /** A script that was stopped hears nothing until the next run. */
  async function tellUnheard(): Promise<void> {
    while (unheard[0]?.asked && unheard[0].asked.runs <= pastRuns) {
      const { event, asked } = unheard[0]
      const [type, cellKey] = event
      const task: Task = { kind: 'event', type, key: inputKey(cellKey) }
      if (realm?.heard.includes(type)) await ask(task, asked.at).catch(reportUnhandled)
      unheard.shift()
    }
  }

  /** The worker does one thing after the other. `key` tells the form's other work from this. */
  function enqueue(step: () => unknown, key?: unknown): void {
    queue = queue.then(step).catch(reportUnhandled)
    work.track(queue, key)
  }

  function sendEvents(): void {
    // The first run sets the listeners, so it comes before the first events.
    if (state === 'new') run()
    for (const entry of unheard) entry.asked ??= { at: keystrokes, runs: askedRuns }
    enqueue(tellUnheard, sendEvents)
  }

  function runLate(): void {
    if (state === 'queued' || state === 'ended') return
    state = 'queued'
    const number = ++askedRuns
    enqueue(() => runNow(number))
  }

  function run(): void {
    runAskedAt = keystrokes
    runLate()
  }

  return {
    run,

    /** Tells the script's listeners of what the user did in a cell's input. */
    hear(...event: UserEvent): void {
      const [type, cellKey] = event
      if (type === 'input') typedAt.set(inputKey(cellKey), ++keystrokes)
      // A script that is still at work may be about to listen.
      if (!work.isBusy() && realm && !realm.heard.includes(type)) return
      work.later(sendEvents, EVENT_DELAY, sendEvents)
      const last = unheard.at(-1)
      const isRepeated = !last?.asked && last?.event.join() === event.join()
      if (!isRepeated) unheard.push({ event })
    },

    getBacklog: (): ScriptBacklog => ({
      isRunDue: state === 'owed' || work.isBusy(sendEvents),
      unheard: unheard.map(({ event }) => event),
    }),

    /** Runs that are asked for from now on wait for `other`. A run that is queued already does not stand for them. */
    after(other: Promise<unknown>): void {
      queue = Promise.allSettled([queue, other])
      if (state === 'queued') state = 'idle'
    },

    /** A run is still to come, because the interpreter could not be fetched. */
    isOwed: () => state === 'owed',

    /** Makes up for a run that failed or lacked something. What was typed since the last one was asked for stands. */
    runLate,

    end(): void {
      state = 'ended'
      dropWorker()
    },
  }
}

export type ScriptRunner = ReturnType<typeof createScriptRunner>

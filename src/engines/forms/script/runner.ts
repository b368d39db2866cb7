// When a form's script runs, and what becomes of what it does.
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

// All runners count together: the rows of a page that was left may still be computed while they are typed in anew.
let keystrokes = 0
/** For each input, the number of the last keystroke there. */
const typedAt = new Map<string, number>()

export function createScriptRunner(script: string, mirror: Readonly<Ref<Mirror>>, work: PendingWork) {
  // Started at once, so that it is warm for the first run.
  let worker: ScriptWorker | undefined = startScriptWorker()
  let queue: Promise<unknown> = Promise.resolve()
  let events: Task[] = []
  let realm: RealmState | undefined
  let ticks = 0
  let pollingTimer: ReturnType<typeof setTimeout> | undefined
  let state: 'idle' | 'queued' | 'owed' | 'ended' = 'idle'
  let hasRun = false
  /** What the script has still to hear. Empty if it has other work as well. */
  const unheard = new Map<Task, UserEvent>()
  /** What the script missed while the interpreter could not be fetched. */
  const missed: [task: Task, askedAt: number][] = []
  /** The number of the last keystroke before the run was asked for. */
  let runAskedAt = 0

  function apply({ writes, clicks }: Effects, seen: Mirror, during: Task['kind'], askedAt: number): void {
    const present = mirror.value
    for (const [key, value] of writes) {
      const node = present.get(key)
      // On a slow line, the script works late. What was typed since is newer than what it has made of older entries.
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
    const tick = () => enqueue({ kind: 'tick' })
    if (realm.isUnfinished && ticks < AWAITED_TICKS) work.later(planNextTick, realm.nextTimer, tick)
    else pollingTimer = setTimeout(tick, Math.min(Math.max(realm.nextTimer, POLLING_DELAY), 2 ** 30))
  }

  function dropWorker(): void {
    worker?.end()
    worker = realm = undefined
    planNextTick()
  }

  function isWanted(task: Task): boolean {
    if (state === 'ended') return false
    return (
      task.kind === 'run' || (task.kind === 'tick' ? realm !== undefined : !!realm?.heard.includes(task.type))
    )
  }

  async function perform(task: Task, askedAt: number): Promise<void> {
    if (state === 'owed' && task.kind === 'event') missed.push([task, askedAt])
    if (!isWanted(task)) return
    const asked = (worker ??= startScriptWorker())
    const readiness = await asked.readiness
    if (asked !== worker) return
    if (task.kind === 'run')
      state = ({ ready: 'idle', unreachable: 'owed', unusable: 'ended' } as const)[readiness]

    const seen = mirror.value
    const reply = readiness === 'ready' ? await asked.call(task, seen) : 'stopped'
    if (reply === 'stopped') {
      dropWorker()
      return
    }
    realm = reply
    ticks = task.kind === 'tick' ? ticks + 1 : 0
    apply(reply, seen, task.kind, task.kind === 'run' ? runAskedAt : askedAt)
    planNextTick()
    if (task.kind === 'run') for (const late of missed.splice(0)) await perform(...late)
  }

  function enqueue(task: Task): void {
    const askedAt = keystrokes
    queue = queue
      .then(() => perform(task, askedAt))
      .catch(reportUnhandled)
      .finally(() => unheard.delete(task))
    work.track(queue)
  }

  function sendEvents(): void {
    // The first run sets the listeners, so it comes before the first events.
    if (!hasRun) run()
    events.forEach(enqueue)
    events = []
  }

  function start(): void {
    if (state === 'queued' || state === 'ended') return
    state = 'queued'
    hasRun = true
    unheard.clear()
    enqueue({ kind: 'run', script })
  }

  function run(): void {
    runAskedAt = keystrokes
    start()
  }

  return {
    run,

    /** Tells the script's listeners of what the user did in a cell's input. */
    hear(...event: UserEvent): void {
      const [type, cellKey] = event
      if (type === 'input') typedAt.set(inputKey(cellKey), ++keystrokes)
      const idleRealm = work.isBusy() ? undefined : realm
      // A script that is still at work may be about to listen.
      if (idleRealm && !idleRealm.heard.includes(type)) return
      const task: Task = { kind: 'event', type, key: inputKey(cellKey) }
      work.later(sendEvents, EVENT_DELAY, sendEvents)
      if (JSON.stringify(events.at(-1)) === JSON.stringify(task)) return
      events.push(task)
      if (idleRealm || unheard.size > 0) unheard.set(task, event)
    },

    getUnheard: () => [...unheard.values()],

    /** Runs that are asked for from now on wait for `other`. A run that is queued already does not stand for them. */
    after(other: Promise<unknown>): void {
      queue = Promise.allSettled([queue, other])
      if (state === 'queued') state = 'idle'
    },

    /** A run is still to come, because the interpreter could not be fetched. */
    isOwed: () => state === 'owed',

    /** Makes up for a run that failed or lacked something. What was typed since the last one was asked for stands. */
    runLate: start,

    end(): void {
      state = 'ended'
      dropWorker()
    },
  }
}

export type ScriptRunner = ReturnType<typeof createScriptRunner>

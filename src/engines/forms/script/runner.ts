// Has a form's script do what is due: run, and hear of what the user does. A run sets the script's listeners, so one list keeps
// all of this in order. On a weak line the interpreter comes late, and the list waits for it. What was typed after a step was
// asked for stands against what the script writes in that step.
import type { Ref } from 'vue'
import { amountKey } from '@/lib'
import { reportUnhandled } from '@/server'
import type { PendingWork } from '../pendingWork'
import { inputKey, type Mirror, type MirrorNode } from './mirror'
import type { Effects, RealmState, Task } from './protocol'
import { startScriptWorker, type ScriptWorker } from './scriptWorker'

/** In ms. A keystroke is painted before its script hears of it. */
const EVENT_DELAY = 12
/** A save waits for so many timers in a row. After that, the script is taken to be polling, and its timers slow down. */
const AWAITED_TICKS = 10
const POLLING_DELAY = 250

/** What the user did, such as "input" or "blur", and the key of the cell in whose input they did it. */
export type UserEvent = [type: string, cellKey: string]

/** What a script can have to do: to run, or to hear of an event. */
export type ScriptStep = 'run' | UserEvent

interface DueStep {
  /** The script does not go on before a promise here has ended. */
  step: ScriptStep | Promise<unknown>
  /** The `moment` when the step was asked for. */
  askedAt: number
}

let moments = 0

/** The time in ms. No two moments are equal, so that they also keep the order of what happens at once. */
const moment = () => performance.now() + ++moments / 1e6

/**
 * For each input, when the last key was typed there. All runners share it: the rows of a page that was left may still be
 * computed while they are typed in anew.
 */
const typedAt = new Map<string, number>()

/** Equal for "45.00" and "45", and for "0.00" and an empty input: this is how an amount changes while it is only looked at. */
const contentOf = (node?: MirrorNode) => amountKey(node?.value === '' ? 0 : node?.value)

export function createScriptRunner(script: string, mirror: Readonly<Ref<Mirror>>, work: PendingWork) {
  // Started at once, so that it is warm for the first run. There is none after a script was stopped, or on a lost line.
  let worker: ScriptWorker | undefined = startScriptWorker()
  /** What the script has still to do. It is taken from the front. Before the script can hear of anything, it has to run. */
  const due: DueStep[] = [{ step: 'run', askedAt: 0 }]
  /** What the script has begun, until it has also done what it put off, for example to wait for the next digit. */
  const begun: DueStep[] = []
  let isAtWork = false
  let runAskedAt = 0
  let realm: RealmState | undefined
  /** Counted from when a step was asked for, as in a page that is never late. */
  let nextTimerAt = 0
  /** How many of the script's timers have run since it last ran or heard of the user. */
  let ticks = 0
  let pollingTimer: ReturnType<typeof setTimeout> | undefined

  /** The script waits for a timer, and so does a save. Nothing waits for a script that polls. */
  const hasPutOff = () => realm?.isUnfinished === true && ticks < AWAITED_TICKS

  function apply({ writes, clicks }: Effects, seen: Mirror, during: Task['kind'], askedAt: number): void {
    const present = mirror.value
    for (const [key, value] of writes) {
      const node = present.get(key)
      const isEnteredSince = contentOf(node) !== contentOf(seen.get(key)) || (typedAt.get(key) ?? 0) > askedAt
      if (isEnteredSince) worker?.tellAgain(key)
      else node?.write?.(value, during)
    }
    for (const key of clicks) present.get(key)?.click?.()
  }

  function dropWorker(): void {
    worker?.end()
    worker = realm = undefined
  }

  /** Has the script do one thing, and writes into the form what comes of it. */
  async function ask(task: Task, askedAt: number): Promise<void> {
    ticks = task.kind === 'tick' ? ticks + 1 : 0
    try {
      const seen = mirror.value
      const reply = (await worker?.call(task, seen)) ?? 'stopped'
      if (reply === 'stopped') return dropWorker()
      realm = reply
      nextTimerAt = askedAt + (reply.nextTimer ?? 0)
      apply(reply, seen, task.kind, askedAt)
    } catch (error) {
      reportUnhandled(error)
    }
  }

  /** What was typed after the time of a late timer stands against it. The timers of a script that polls are late on purpose. */
  const tick = () => ask({ kind: 'tick' }, hasPutOff() ? Math.min(nextTimerAt, moment()) : moment())

  /** Gives false if the interpreter cannot be fetched, now or ever. */
  async function isInterpreterReady(): Promise<boolean> {
    worker ??= startScriptWorker()
    const readiness = await worker.readiness
    if (readiness === 'unreachable') dropWorker()
    if (readiness === 'unusable') due.length = 0
    return readiness === 'ready'
  }

  /** A run is still to come, because the interpreter could not be fetched. */
  const isOwed = () => !worker && due.some(({ step }) => step === 'run')

  /** Takes the `next` step from the front of the list and does it. Gives false if it has to wait for a better line. */
  async function take(next: DueStep): Promise<boolean> {
    const { step } = next
    if (step === 'run' && !(await isInterpreterReady())) {
      return false
    }
    due.shift()
    begun.push(next)
    if (step instanceof Promise) await step
    else if (step === 'run') await ask({ kind: 'run', script }, next.askedAt)
    // A script that was stopped hears nothing until the next run.
    else if (realm?.heard.includes(step[0]))
      await ask({ kind: 'event', type: step[0], key: inputKey(step[1]) }, next.askedAt)
    return true
  }

  /** Does all that is due. If nothing is, it is time for one of the script's timers. */
  async function goOn(): Promise<void> {
    if (isAtWork) return
    isAtWork = true
    if (due.length === 0) await tick()
    while (due[0]) {
      const { step, askedAt } = due[0]
      // A run ends all timers, so what they were to compute comes first, as before a save. An event lets only those go first that
      // are late: held up by quick typing, they would write over amounts that were typed after their time.
      if (hasPutOff() && (step === 'run' || nextTimerAt < askedAt)) await tick()
      else if (!(await take(due[0]))) break
    }
    if (!hasPutOff()) begun.length = 0
    isAtWork = false
    planNextTimer()
  }

  const start = () => work.track(goOn(), start)

  function planNextTimer(): void {
    clearTimeout(pollingTimer)
    work.cancel(start)
    if (realm?.nextTimer === undefined) return
    const delay = nextTimerAt - performance.now()
    if (hasPutOff()) work.later(start, delay, start)
    else pollingTimer = setTimeout(start, Math.min(Math.max(delay, POLLING_DELAY), 2 ** 30))
  }

  /**
   * A run that is due already stands for this one, unless the script has to wait for something in between. The events that wait
   * behind that run stay there.
   */
  function runLate(): void {
    const last = due.filter(({ step }) => step === 'run' || step instanceof Promise).at(-1)
    if (last?.step === 'run') last.askedAt = runAskedAt
    else due.push({ step: 'run', askedAt: runAskedAt })
    start()
  }

  function run(): void {
    runAskedAt = moment()
    runLate()
  }

  /** Tells the script's listeners of what the user did in a cell's input. */
  function hear(...event: UserEvent): void {
    const [type, cellKey] = event
    if (type === 'input') typedAt.set(inputKey(cellKey), moment())
    // A script that is still at work may be about to listen.
    if (!work.isBusy() && realm && !realm.heard.includes(type)) return
    const last = due.at(-1)?.step
    if (Array.isArray(last) && last.join() === event.join()) due.pop()
    due.push({ step: event, askedAt: moment() })
    if (!isOwed()) work.later(start, EVENT_DELAY, start)
  }

  return {
    run,

    /** Makes up for a run that failed or lacked something. What was typed since the last one was asked for stands. */
    runLate,

    hear,

    /** The script goes on with what is asked for from now on when `other` has ended. */
    after(other: Promise<unknown>): void {
      const ending = Promise.allSettled([other])
      due.push({ step: ending, askedAt: moment() })
      // By then, the interpreter may be in reach again.
      const retry = () => (isOwed() ? goOn() : undefined)
      work.track(ending.then(retry), start)
    },

    isOwed,

    /** What the script has still to do. Whatever else the form is busy with, such as a pick, will ask for a run in the end. */
    getSteps(): ScriptStep[] {
      const steps = [...begun, ...due].flatMap(({ step }) => (step instanceof Promise ? [] : [step]))
      return work.isBusy(start) ? [...steps, 'run'] : steps
    },

    /** Goes on with the `steps` of another runner, as after a reload. */
    takeOver(steps: readonly ScriptStep[]): void {
      for (const step of steps) {
        if (step === 'run') run()
        else hear(...step)
      }
    },

    end(): void {
      due.length = 0
      dropWorker()
      planNextTimer()
    },
  }
}

export type ScriptRunner = ReturnType<typeof createScriptRunner>

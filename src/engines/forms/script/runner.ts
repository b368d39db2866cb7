// Runs the script that the server sends with a form (`table_js`), in an interpreter of its own. All of it is synchronous: when
// `run` or `hear` returns, the form has what the script has written.
import { createDomCalls } from './domCalls'
import type { Interpreter, ScriptTimers } from './interpreter'
import { createMirror, type Mirror, type MirroredPage } from './mirror'

/** `catchUp` runs so many timers in a row. After that, the script is taken to be polling. */
const MOST_TICKS = 10

/** What the user can do in an input. */
export type UserEvent = 'input' | 'change' | 'focus' | 'blur'

export function createScriptRunner(script: string, interpreter: Interpreter, page: MirroredPage) {
  /** The elements that the script got in its last run. Its listeners still see them. */
  let lastRun: { mirror: Mirror; keyOf: (element: Element) => string | null } | undefined
  let scriptTimers: ScriptTimers = {}
  let nextTick: ReturnType<typeof setTimeout> | undefined
  /** The script ran for too long or took too much memory. */
  let isStopped = false

  /** Drops the script's listeners and timers. They stay in the interpreter until the next run, but nothing calls them. */
  function drop(): void {
    clearTimeout(nextTick)
    lastRun?.mirror.end()
    lastRun = undefined
    scriptTimers = {}
  }

  /** Sets the next of the script's `timers`. The interpreter gives no timers if it had to stop the script. */
  function setTimers(timers: ScriptTimers | undefined): void {
    clearTimeout(nextTick)
    if (!timers) {
      isStopped = true
      return drop()
    }
    scriptTimers = timers
    if (timers.nextTimer !== undefined) nextTick = setTimeout(tick, timers.nextTimer - Date.now())
  }

  /** Runs the script's next timer, also before it is due. */
  const tick = () => setTimers(interpreter.tick())

  /** Does at once what the script has put off for less than a second, for example until the user has typed all digits. */
  function catchUp(): void {
    for (let ticks = 0; scriptTimers.hasShortTimeout && ticks < MOST_TICKS; ticks++) tick()
  }

  function run(): void {
    // A run drops what the last one has put off, so that is done first.
    catchUp()
    if (isStopped) return
    drop()
    const mirror = createMirror(page)
    const { answer, keyOf } = createDomCalls(mirror.page)
    lastRun = { mirror, keyOf }
    setTimers(interpreter.run(script, answer))
  }

  return {
    run,

    /** Tells the script's listeners of what the user did in a cell's input. */
    hear(type: UserEvent, cellKey: string): void {
      const input = lastRun?.mirror.inputOf(cellKey)
      const key = input && lastRun?.keyOf(input)
      if (key) setTimers(interpreter.hear(type, key))
    },

    catchUp,
    end: drop,
  }
}

export type ScriptRunner = ReturnType<typeof createScriptRunner>

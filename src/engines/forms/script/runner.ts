// The script of one form. All of it is synchronous: when `run` or `hear` returns, the form has what the script has written.
import type { Interpreter, PutOff } from './interpreter'
import { createMirror, type Mirror, type MirroredPage } from './mirror'
import { createQuestions } from './questions'

/** `finish` runs so many timers in a row. After that, the script is taken to be polling. */
const MOST_TICKS = 10

/** What the user can do in an input. */
export type UserEvent = 'input' | 'change' | 'focus' | 'blur'

export function createScriptRunner(script: string, interpreter: Interpreter, page: MirroredPage) {
  /** The elements that the last run was given. Its listeners still see them. */
  let seen: { mirror: Mirror; keyOf: (element: Element) => string | null } | undefined
  let putOff: PutOff = {}
  let timer: ReturnType<typeof setTimeout> | undefined
  /** It ran for too long or took too much memory. */
  let isStopped = false

  /** What is left in the interpreter stands still, and goes with the next run. */
  function end(): void {
    clearTimeout(timer)
    seen?.mirror.end()
    seen = undefined
    putOff = {}
  }

  /** Waits for the script's next timer. The interpreter gives nothing if it had to stop the script. */
  function follow(result: PutOff | undefined): void {
    clearTimeout(timer)
    if (!result) {
      isStopped = true
      return end()
    }
    putOff = result
    if (result.nextTimer !== undefined) timer = setTimeout(tick, result.nextTimer - Date.now())
  }

  /** Runs the script's next timer, also before it is due. */
  const tick = () => follow(interpreter.tick())

  /** Does at once what the script has put off for less than a second, for example until the user has typed all digits. */
  function finish(): void {
    for (let ticks = 0; putOff.isUnfinished && ticks < MOST_TICKS; ticks++) tick()
  }

  function run(): void {
    // A run ends the listeners and timers of the last one, so what that has put off is done first.
    finish()
    if (isStopped) return
    end()
    const mirror = createMirror(page)
    const { answer, keyOf } = createQuestions(mirror.page)
    seen = { mirror, keyOf }
    follow(interpreter.run(script, answer))
  }

  return {
    run,

    /** Tells the script's listeners of what the user did in a cell's input. */
    hear(type: UserEvent, cellKey: string): void {
      const input = seen?.mirror.inputOf(cellKey)
      const key = input && seen?.keyOf(input)
      if (key) follow(interpreter.hear(type, key))
    },

    finish,
    end,
  }
}

export type ScriptRunner = ReturnType<typeof createScriptRunner>

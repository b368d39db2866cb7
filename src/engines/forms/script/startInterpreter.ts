// The interpreter of form scripts is fetched only when it is needed.
import type { Interpreter } from './interpreter'

/** Those of closed forms. The next form takes one of them at once, and is drawn without delay. */
export const idleInterpreters: Interpreter[] = []

const load = () => import('./interpreter')

/** Only fetches it. To start it as well would hold up the first taps on a slow phone. */
export const fetchInterpreter = () => load().then(({ fetchEngine }) => fetchEngine())

/** Starts an interpreter once, so that the first form with a script opens like any other. */
export async function tryInterpreter(): Promise<void> {
  const interpreter = await (await load()).createInterpreter()
  interpreter.run('', () => null)
  idleInterpreters.push(interpreter)
}

/** Gives nothing if the interpreter could not be fetched. */
export const startInterpreter = async () =>
  idleInterpreters.pop() ??
  load()
    .then(({ createInterpreter }) => createInterpreter())
    .catch(() => undefined)

// The interpreter of form scripts is fetched only when it is needed.
import { whenIdle } from '@/lib'
import type { Interpreter } from './interpreter'

/** It is started ahead for the next form with a script, which then opens like any other. */
let next: Interpreter | undefined

const load = () => import('./interpreter')
const start = () => load().then(({ createInterpreter }) => createInterpreter())

/** Only fetches it. To start it as well would hold up the first taps on a slow phone. */
export const fetchInterpreter = () => load().then(({ fetchEngine }) => fetchEngine())

export async function prepareInterpreter(): Promise<void> {
  next ??= await start()
}

/** Each form gets an interpreter of its own. Gives nothing if it could not be fetched. */
export async function startInterpreter(): Promise<Interpreter | undefined> {
  const ready = next
  next = undefined
  const own = ready ?? (await start().catch(() => undefined))
  if (own) void whenIdle().then(prepareInterpreter)
  return own
}

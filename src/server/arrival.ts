// The line broke after a write had set out. What it was about tells whether it has arrived.
import { whenWorthRetrying } from '@/shell'
import type { ResponseEnvelope } from './types'

export interface Arrival {
  /** Asks whether the server has what was sent. Gives true then, or the answer's data. Without it, the user has to look. */
  hasArrived?: () => Promise<unknown>
}

/** A slow server may take it after the first look. */
const LOOKS = 3
/** A look may be lost, too. The user gets the form back after half a minute. */
const TRIES = 5

let running = 0

/** For the layers, at the start of a question. */
export const isAskedQuietly = () => running > 0

/** For what is asked under the mask of a save. Nobody is told if it fails, and it gives nothing then. */
export async function askQuietly<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  running++
  try {
    return await ask()
  } catch {
    return undefined
  } finally {
    running--
  }
}

/** The answer that was lost, if the write has arrived. */
export async function findAnswer(
  hasArrived: () => Promise<unknown>,
  isOver: () => boolean,
): Promise<ResponseEnvelope | undefined> {
  for (let [tries, misses] = [0, 0]; tries < TRIES && misses < LOOKS; tries++) {
    await whenWorthRetrying(tries)
    if (isOver()) return undefined
    const answer = await askQuietly(async () => ({ data: await hasArrived() }))
    if (answer?.data) return { code: 1, msg: '提交成功', ...answer }
    if (answer) misses++
  }
  return undefined
}

// The line broke after a write had set out. What it was about tells whether it has arrived.
import { CONNECTION_TEXT, whenWorthRetrying } from '@/shell'
import { isRefusal } from './failure'
import type { Outcome } from './sendRequest'

export interface Arrival {
  /** Asks whether the server has what was sent. Gives true then, or the answer's data. Without it, the user has to look. */
  hasArrived?: () => Promise<unknown>
}

/** A slow server may take it after the first look. */
const LOOKS = 3

let running = 0

/** Nobody is told that one of its questions was lost, since it is asked again. */
export const isLookingAfter = () => running > 0

/** Ends the write as its answer would have. */
export async function followArrival(
  hasArrived: () => Promise<unknown>,
  isOver: () => boolean,
): Promise<Outcome> {
  running++
  try {
    for (let [tries, misses] = [0, 0]; misses < LOOKS; tries++) {
      await whenWorthRetrying(Math.min(tries, LOOKS))
      if (isOver()) return { kind: 'stale' }
      try {
        const data = await hasArrived()
        if (data) return { kind: 'success', envelope: { code: 1, msg: '提交成功', data } }
        misses++
      } catch (error) {
        if (isRefusal(error)) return { kind: 'lost', errMsg: CONNECTION_TEXT.perhapsDone }
      }
    }
    return { kind: 'lost', errMsg: CONNECTION_TEXT.lost }
  } finally {
    running--
  }
}

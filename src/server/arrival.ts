// The answer to a write is lost, or does not come. What the write was about tells whether it has arrived.
import { delay, SECOND } from '@/lib'
import { inBackground, planMask } from '@/shell'
import type { ResponseEnvelope } from './types'

export interface Arrival<Answer = unknown> {
  /** Asks the server whether it has what was sent. Gives true then, or what the answer would have told. */
  hasArrived: () => Promise<Answer | false | undefined>
  /** From here on, it may arrive. */
  noteSent?: () => void
}

const PATIENCE = 20 * SECOND
/** From the loss on, or from when the phone wakes up. After that comes one last look, and the user gets the form back. */
const LONGEST_SEARCH = 20 * SECOND
/** A slow server may take it after the first look. */
const LOOKS = 3
/** A single look may be lost, too. */
const LONGEST_LOOK = 8 * SECOND

/** Gives nothing where the server could not be asked. */
const look = (hasArrived: Arrival['hasArrived']) =>
  Promise.race([
    inBackground(hasArrived).then(
      (data) => data || false,
      () => undefined,
    ),
    delay(LONGEST_LOOK).then(() => undefined),
  ])

/** Gives the answer, from wherever it comes first, and nothing where nobody knows. */
export async function findAnswer(
  answer: Promise<ResponseEnvelope | undefined>,
  hasArrived: Arrival['hasArrived'],
  isOver: () => boolean,
): Promise<ResponseEnvelope | undefined> {
  const showMask = planMask('正在确认是否已提交')
  const given = await Promise.race([answer, delay(PATIENCE)])
  if (given) return given

  let end = Infinity
  void answer.then((late) => (end = late ? 0 : Date.now() + LONGEST_SEARCH))
  async function search(): Promise<ResponseEnvelope | undefined> {
    for (let [pause, misses, isLast] = [SECOND, 0, false]; misses < LOOKS && !isLast; pause *= 2) {
      await delay(Math.min(pause, LONGEST_LOOK))
      if (!end || isOver()) break
      // The phone has slept until now, and may have no network for some seconds.
      if (Date.now() > end + 2 * LONGEST_LOOK) end = Date.now() + LONGEST_SEARCH
      isLast = Date.now() >= end
      const data = await look(hasArrived)
      if (data) return { code: 1, msg: '提交成功', data }
      if (data === false && end < Infinity) misses++
    }
    return undefined
  }
  const searching = search()
  const findLost = (mask = showMask()) => searching.finally(() => mask.release())
  return Promise.race([searching, answer.then((late) => late ?? findLost())])
}

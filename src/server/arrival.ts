// When the answer to a write is lost or does not come, this finds out from the server whether the write has arrived.
import { delay, SECOND } from '@/lib'
import { inBackground, planMask } from '@/shell'
import type { ResponseEnvelope } from './types'

export interface Arrival<Answer = unknown> {
  /** Asks the server whether the write has arrived. If so, gives true, or the data of the missing answer. */
  hasArrived: () => Promise<Answer | false | undefined>
  /** Called right before the write is sent. From then on, it may arrive. */
  noteSent?: () => void
}

const PATIENCE = 20 * SECOND
/** From the loss of the answer, or from when the phone wakes up. After one last look, the user gets the form back. */
const LONGEST_SEARCH = 20 * SECOND
/** More than one, since a slow server may take in the write only after the first look. */
const LOOKS = 3
/** The answer to a look may be lost, too. */
const LONGEST_LOOK = 8 * SECOND

/** Gives undefined if the server could not be asked. */
const look = (hasArrived: Arrival['hasArrived']) =>
  Promise.race([
    inBackground(hasArrived).then(
      (data) => data || false,
      () => undefined,
    ),
    delay(LONGEST_LOOK).then(() => undefined),
  ])

/** Gives the answer of the write or of a look, whichever comes first. Undefined if it stays unknown what has arrived. */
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

// When the answer to a write is lost or does not come, this finds out what has become of the write.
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

/** Gives an answer in place of the missing one, false if the write has not arrived, or undefined if nobody could tell. */
type Find = () => Promise<ResponseEnvelope | false | undefined>

export const findBy =
  (hasArrived: Arrival['hasArrived']): Find =>
  () =>
    inBackground(hasArrived).then(
      (data) => (data ? { code: 1, msg: '提交成功', data } : false),
      () => undefined,
    )

/** Gives the answer of the write, or what `find` has found, whichever comes first. Undefined if nobody can tell. */
export async function findAnswer(
  answer: Promise<ResponseEnvelope | undefined>,
  find: Find,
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
      const found = await Promise.race([find(), delay(LONGEST_LOOK)])
      if (found) return found
      if (found === false && end < Infinity) misses++
    }
    return undefined
  }
  const searching = search()
  const findLost = (mask = showMask()) => searching.finally(() => mask.release())
  return Promise.race([searching, answer.then((late) => late ?? findLost())])
}

// When the answer to a write is lost or does not come, this finds out what has become of the write.
import { delay, MINUTE, SECOND } from '@/lib'
import { inBackground, planMask } from '@/shell'
import type { ResponseEnvelope } from './types'

export interface Arrival<Answer = unknown> {
  /** Asks the server whether the write has arrived. If so, gives true, or the data of the missing answer. */
  hasArrived: () => Promise<Answer | false | undefined>
  /** Called right before the write is sent. From then on, it may arrive. */
  noteSent?: () => void
}

/** Gives undefined if the answer is lost. */
type AwaitedAnswer = Promise<ResponseEnvelope | undefined>

/** If the write has arrived, gives an answer in place of the missing one. */
export const askWhether = (hasArrived: Arrival['hasArrived']): AwaitedAnswer =>
  inBackground(hasArrived).then(
    (data) => (data ? { code: 1, msg: '提交成功', data } : undefined),
    () => undefined,
  )

const firstWithin = (seconds: number, ...answers: AwaitedAnswer[]): AwaitedAnswer =>
  Promise.race([...answers, delay(seconds * SECOND).then(() => undefined)])

/** A lost answer never ends, so that another one can still come first. */
const unlessLost = async (answer: AwaitedAnswer) => (await answer) ?? new Promise<never>(() => undefined)

/**
 * Waits for the answer to a write. If it is lost, or has not come after 20 seconds, this asks again, up to three times within
 * ten seconds. The first answer counts, whichever question it belongs to.
 */
export async function findAnswer(
  answer: AwaitedAnswer,
  askAgain: () => AwaitedAnswer,
  isSessionOver: () => boolean,
): AwaitedAnswer {
  const latest = Date.now() + MINUTE
  const showMask = planMask('正在确认是否已提交')
  let found = await firstWithin(20, answer)
  if (found) return found

  const mask = showMask()
  const answers = [unlessLost(answer)]
  for (const seconds of [2, 3, 5]) {
    // The phone may have slept. Sent again now, a change would undo what others have made of the same since.
    if (found || isSessionOver() || Date.now() > latest) break
    answers.push(unlessLost(askAgain()))
    found = await firstWithin(seconds, ...answers)
  }
  mask.release()
  // A slow server may still be at work. Once the first answer is lost, nobody waits for the others.
  return found ?? firstWithin(30, answer, ...answers)
}

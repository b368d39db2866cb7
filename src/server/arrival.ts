// When the answer to a write is lost or does not come, this finds out what has become of the write.
import { delay, SECOND } from '@/lib'
import { PATIENCE, planMask } from '@/shell'

/** Tells what has become of a write whose answer is lost. */
export interface Arrival<Answer = unknown> {
  /**
   * Asks the server whether the write has arrived. If so, gives true, or the data of the missing answer. Where a second arrival
   * does no harm, nobody asks, and the write is sent again: see `SEND_AGAIN`.
   */
  hasArrived: (() => Promise<Answer | false | undefined>) | undefined
  /** Called right before the write is sent. From then on, it may arrive. */
  noteSent?: () => void
}

/** For a change of what is stored, where the same row also takes something new. */
export const SEND_AGAIN = { hasArrived: undefined } satisfies Arrival

/** Undefined stands for a lost answer. */
type AwaitedAnswer<Answer> = Promise<Answer | undefined>

export const firstWithin = <Answer>(
  time: number,
  ...answers: AwaitedAnswer<Answer>[]
): AwaitedAnswer<Answer> => Promise.race([...answers, delay(time).then(() => undefined)])

/** Turns a lost answer into one that never comes, so that it does not win the race against the others. */
const neverIfLost = async <Answer>(answer: AwaitedAnswer<Answer>) =>
  (await answer) ?? new Promise<never>(() => undefined)

/**
 * Waits for the answer to a write. If it is lost, or has not come after 20 seconds, this asks again, up to three times within
 * ten seconds. The first answer counts, whichever question it belongs to. `askAgain` gives nothing if it is no use to ask.
 */
export async function findAnswer<Answer>(
  answer: AwaitedAnswer<Answer>,
  askAgain: () => AwaitedAnswer<Answer> | undefined,
): AwaitedAnswer<Answer> {
  const showMask = planMask('正在确认是否已提交')
  let found = await firstWithin(PATIENCE, answer)
  if (found) return found

  const mask = showMask()
  const answers = [neverIfLost(answer)]
  for (const seconds of [2, 3, 5]) {
    const next = askAgain()
    if (!next) break
    answers.push(neverIfLost(next))
    found = await firstWithin(seconds * SECOND, ...answers)
    if (found) break
  }
  mask.release()
  // A slow server may still be at work. Once the first answer is lost, which ends this race, nobody waits for the others.
  return found ?? firstWithin(30 * SECOND, answer, ...answers)
}

// When the answer to a write is lost or does not come, this finds out what has become of the write.
import { delay, SECOND } from '@/lib'
import { CONNECTION_TEXT, inBackground, PATIENCE, planMask } from '@/shell'
import { SUCCESS, TOKEN_REFUSED, type Outcome } from './outcome'

/** Tells what has become of a write whose answer is lost. */
export interface Arrival<Answer = unknown> {
  /**
   * Asks the server whether the write has arrived. If so, gives true, or the data of the missing answer. Undefined where a second
   * arrival does no harm: the write is then sent again.
   */
  hasArrived: (() => Promise<Answer | false | undefined>) | undefined
  /** Called right before the write is sent. From then on, it may arrive. */
  noteSent?: () => void
}

/** For a change of what is stored, where the same row also takes something new. */
export const SEND_AGAIN = { hasArrived: undefined } satisfies Arrival

/** Undefined stands for a lost answer. */
type AwaitedOutcome = Promise<Outcome | undefined>

const firstWithin = (time: number, ...answers: AwaitedOutcome[]): AwaitedOutcome =>
  Promise.race([...answers, delay(time).then(() => undefined)])

/** Turns a lost answer into one that never comes, so that it does not win the race against the others. */
const neverIfLost = async (answer: AwaitedOutcome) => (await answer) ?? new Promise<never>(() => undefined)

async function askWhether(hasArrived: NonNullable<Arrival['hasArrived']>): AwaitedOutcome {
  const data = await inBackground(hasArrived).catch(() => undefined)
  return data ? { kind: 'success', envelope: { code: SUCCESS, msg: '提交成功', data } } : undefined
}

/** Sends a change again. `firstAnswer` is that of the first try. */
async function sendAgain(send: () => AwaitedOutcome, firstAnswer: AwaitedOutcome): AwaitedOutcome {
  const outcome = await send()
  if (outcome?.kind !== 'refused' || outcome.envelope.code === TOKEN_REFUSED) return outcome
  // It may be refused only because the first try has worked, whose answer may still come. Without that, the user reads both.
  const errMsg = `${CONNECTION_TEXT.perhapsDone}。${outcome.envelope.msg}`
  return (await firstWithin(10 * SECOND, firstAnswer)) ?? { kind: 'lost', errMsg }
}

/**
 * Sends a write. If its answer is lost, or has not come after 20 seconds, this asks again, up to three times within ten seconds.
 * The first answer counts, whichever question it belongs to.
 */
export async function sendWrite(
  send: () => AwaitedOutcome,
  { hasArrived, noteSent }: Partial<Arrival>,
  isSessionOver: () => boolean,
): Promise<Outcome> {
  const showMask = planMask('正在确认是否已提交')
  const sentAt = Date.now()
  noteSent?.()
  const answer = send()
  const first = await Promise.race([answer, delay(PATIENCE).then(() => 'late' as const)])
  if (first && first !== 'late') return first

  const isLate = first === 'late'
  const mask = showMask()
  const answers = [neverIfLost(answer)]
  let found: Outcome | undefined
  for (const seconds of [2, 3, 5]) {
    // The phone's timers stand still while it sleeps. Others may have changed the same since.
    const hasSlept = Date.now() > sentAt + 30 * SECOND
    // A slow server would take each copy.
    const maySendAgain = !hasSlept && !(isLate && answers.length > 1)
    if (found || isSessionOver() || !(hasArrived || maySendAgain)) break
    answers.push(neverIfLost(hasArrived ? askWhether(hasArrived) : sendAgain(send, answer)))
    found = await firstWithin(seconds * SECOND, ...answers)
  }
  mask.release()
  // A slow server may still be at work on the first try. The wait ends when that is lost.
  if (isLate) found ??= await firstWithin(30 * SECOND, answer, ...answers)
  return found ?? { kind: 'lost', errMsg: CONNECTION_TEXT.perhapsDone }
}

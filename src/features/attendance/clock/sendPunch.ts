import { findAddress } from '@/device'
import { SECOND, wholeSeconds } from '@/lib'
import { attendRequests, type ClockRecord } from '@/server'
import { refuse, showToast } from '@/shell'
import { duePunch, isSameTurn } from '../rules/punches'
import { fetchToday, type Today } from './useToday'
import type { Place } from './usePosition'

/** A punch that its user completes after the tap. */
export interface PendingPunch {
  postObj: ClockRecord
  /** The punch that was due at the tap. That is another one if `postObj` updates an end, and none after the last period. */
  due?: ClockRecord
}

export const refuseOutdated = () => refuse('打卡时段已更新，请核对后再打卡')

/** The map service may not have answered yet when the user taps. */
export async function addAddress(place: Place): Promise<void> {
  if (!place.address) place.address = (await findAddress(place)) ?? ''
}

export const isAmong = ({ clock }: Today, { clock_time }: ClockRecord) =>
  clock.some((held) => held.clock_time === clock_time)

export async function sendPunch(punch: ClockRecord): Promise<void> {
  await attendRequests.clockIn(punch, { hasArrived: async () => isAmong(await fetchToday(), punch) })
}

/**
 * Gives the punch that the server has. A punch is sent as it was made at its tap, unless another one is due by now or has been
 * made since. `day` must be loaded after the user's last tap: an earlier try may have arrived.
 */
export async function sendCompleted(
  { postObj, due }: PendingPunch,
  added: Partial<ClockRecord>,
  day: Today,
): Promise<ClockRecord | undefined> {
  if (isAmong(day, postObj)) {
    showToast('打卡成功', { icon: 'success' })
    return postObj
  }
  const now = wholeSeconds(Date.now()) / SECOND
  const dueNow = duePunch(day, { ...postObj, clock_time: now })
  // "迟到打卡" has told the user that the phone's clock is fast, and they have set it right.
  const wasFast = postObj.clock_time > now
  // An early end must not replace a later one from another phone.
  const isReplaced = day.clock.some(({ clock_time }) => clock_time > postObj.clock_time)
  const hasOtherShift = day.shift?.id !== postObj.shift_id
  // The pop-up may have been open since noon, and does not show that.
  const hasStayed = postObj.type === 1 && postObj.is_early === 1 && dueNow?.is_early === 0
  if (wasFast || isReplaced || hasOtherShift || hasStayed || !isSameTurn(dueNow, due)) return refuseOutdated()
  const punch = { ...postObj, ...added }
  await sendPunch(punch)
  return punch
}

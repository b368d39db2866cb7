import { attendRequests, type ClockRecord } from '@/server'
import { holdBack, showToast } from '@/shell'
import { fetchToday, judgedAnew, type Today } from './today'

const isAmong = ({ clock }: Today, { clock_time }: ClockRecord) =>
  clock.some((held) => held.clock_time === clock_time)

export async function sendPunch(punch: ClockRecord): Promise<void> {
  await attendRequests.clockIn(punch, { hasArrived: async () => isAmong(await fetchToday(), punch) })
}

/**
 * For a punch that the user has completed after its tap. Meanwhile a manager may have changed the shift, and an earlier try
 * may have arrived after all.
 */
export async function sendCompleted(punch: ClockRecord, added: Partial<ClockRecord>): Promise<void> {
  const day = await fetchToday(true).finally(holdBack())
  if (isAmong(day, punch)) showToast('打卡成功', { icon: 'success' })
  else await sendPunch({ ...judgedAnew(punch, day), ...added })
}

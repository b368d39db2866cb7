// A report is read through its issues, each of which reaches its subscribers as a message.
import type { MsgRecord } from '@/server/types'
import { DAY, timeFormatFn } from '../../../src/lib/time.ts'
import { Refusal, signedInUser, text, type Call } from '../../call.ts'
import { sendMessage } from '../../post.ts'
import type { World } from '../../world.ts'
import { ledgersOf } from '../projects/figures.ts'
import { REPORTS, type ReportDefinition } from './definitions.ts'

const PERIODS: Partial<Record<string, number>> = { 日报: 1, 周报: 7 }

export function reportNamed(id: string): ReportDefinition {
  const found = REPORTS.find(({ report_id }) => report_id === id)
  if (!found) throw new Refusal('报表不存在')
  return found
}

const dayOf = (time: number) => {
  const { y, m, d } = timeFormatFn(time)
  return `${y}/${m}/${d}`
}

/** An issue is named after its report, its last day and its company, since somebody may read it for two. */
export const issueId = (report_id: string, time: number, companyId: string) =>
  `${report_id}-${dayOf(time).replaceAll('/', '')}-${companyId}`

export function sendIssue(
  world: World,
  { userId, companyId }: { userId: string; companyId: string },
  report_id: string,
  send_time = world.now(),
): MsgRecord {
  const { report_name: name, report_intro, icon_url, url } = reportNamed(report_id)
  const days = PERIODS[name.slice(-2)] ?? 30
  return sendMessage(world, userId, 'report', {
    company_id: companyId,
    skip_id: issueId(report_id, send_time, companyId),
    name,
    title: `${dayOf(send_time - (days - 1) * DAY)}~${dayOf(send_time)} ${report_intro}`,
    type: Number(report_id),
    icon_url,
    send_time,
    ...(url && { custom_status: 1 as const, custom_url: url }),
  })
}

/** Only whoever got an issue may read it. Its figures are those of the company to which it was sent. */
export function readIssue(call: Call): unknown {
  const { world } = call
  const user = signedInUser(call)
  const id = text(call, 'id')
  const message = world.messages.find(
    ({ userId, method, record }) => userId === user.id && method === 'report' && record.skip_id === id,
  )
  const companyId = message?.record.company_id
  if (!companyId) throw new Refusal('暂无权限查看该报表')
  return reportNamed(id.split('-')[0] ?? '').draw(ledgersOf(world, companyId), world)
}

import { askForApplication, askForReport, askToJoin } from '../areas/requests.ts'
import { nextId, type World } from '../world.ts'

const FUNDS = { report_name: '资金周报', report_intro: '各项目本周的收款、付款与资金余额' }
const LABOUR = { report_name: '劳务出勤月报', report_intro: '各班组每月的出勤人数与工时' }

/** In each queue one request is open, and some have been decided. */
export function seedRequests(world: World, companyId: string): void {
  const by = (userId: string) => ({ id: nextId(world), userId, companyId })
  const ca_id =
    world.applications.find((held) => held.companyId === companyId && held.isRestricted)?.ca_id ?? ''

  world.joinRequests.push({
    ...by('204'),
    username: '黄志明',
    reason: '土建一组测量员',
    inviter: '吴志强',
    status: 2,
  })
  askToJoin(world, { ...by('106'), username: '何小川', reason: '新入职的测量员', status: 1 })

  world.rightRequests.push(
    { ...by('201'), ca_id, reason: '项目部需要登记分包合同', status: 100 },
    { ...by('203'), ca_id, reason: '想看看班组的合同', status: 200 },
  )
  askForApplication(world, { ...by('104'), ca_id, reason: '材料采购合同由我经办', status: 0 })

  world.reportRequests.push({ ...by('202'), ...LABOUR, status: 100 })
  askForReport(world, { ...by('201'), ...FUNDS, status: 0 })
}

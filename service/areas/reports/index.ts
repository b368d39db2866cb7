import type { ReportSubscriptionRequest } from '@/server/types'
import type { Area } from '../../call.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { tellAdministrators } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import { contactOf, decideRights, queue } from '../companies/requestQueue.ts'
import type { RightRequest } from '../companies/world.ts'

declare module '../../world.ts' {
  interface World {
    reportRequests: (RightRequest & { report_name: string; report_intro: string })[]
  }
}

export function askForReport(world: World, request: World['reportRequests'][number]): void {
  world.reportRequests.push(request)
  tellAdministrators(world, request, {
    genre: 4,
    url: '/pages/mine/reportDetail',
    app_name: '报表订阅申请',
    title: `${usernameOf(world, request.userId)}申请订阅${request.report_name}`,
    content: [{ key: '报表简介', value: request.report_intro, is_row: 1 }],
  })
}

const requests = queue(
  (world) => world.reportRequests,
  0,
  (world, { id, status, userId, report_name, report_intro }): ReportSubscriptionRequest => ({
    id,
    status,
    user: contactOf(world, userId),
    info: { report_name, report_intro },
  }),
)

export const reports = {
  world: () => ({ reportRequests: [] }),

  seed(world) {
    const by = ({ id: userId }: { id: string }) => ({ id: nextId(world), userId, companyId: QINGLING })
    const labour = { report_name: '劳务出勤月报', report_intro: '各班组每月的出勤人数与工时' }
    const funds = { report_name: '资金周报', report_intro: '各项目本周的收款、付款与资金余额' }
    world.reportRequests.push({ ...by(DEMO_PEOPLE.clerk), ...labour, status: 100 })
    askForReport(world, { ...by(DEMO_PEOPLE.projectHead), ...funds, status: 0 })
  },

  answers: {
    api: {
      'GET /api/subscribe/audit_list': requests.list,
      'GET /api/subscribe/audit_detail': requests.detail,
      'POST /api/subscribe/audit': (call) =>
        decideRights(call, requests.named(call, 'ids'), ({ report_name }) => `订阅【${report_name}】`),
    },
  },
} satisfies Area

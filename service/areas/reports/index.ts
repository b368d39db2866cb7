import type { ReportCatalog, ReportSubscriptionRequest } from '@/server/types'
import { DAY, HOUR } from '../../../src/lib/time.ts'
import { oneOf, ownId, readFilter, Refusal, signedInUser, text, type Area, type Call } from '../../call.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { tellAdministrators } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import { contactOf, decideRights, queue } from '../companies/requestQueue.ts'
import type { RightRequest } from '../companies/world.ts'
import { askedMessages } from '../messages/messages.ts'
import { REPORT_GROUPS, REPORTS } from './definitions.ts'
import { seedFindings } from './findings.ts'
import { issueId, readIssue, reportNamed, sendIssue } from './issues.ts'

/** Somebody in a company, and a report. */
interface Subscription {
  userId: string
  companyId: string
  report_id: string
}

declare module '../../world.ts' {
  interface World {
    reportSubscriptions: Subscription[]
    reportRequests: (RightRequest & Subscription)[]
  }
}

const isSame = (a: Subscription) => (b: Subscription) =>
  a.userId === b.userId && a.companyId === b.companyId && a.report_id === b.report_id

/** The newest issue comes at once. */
function subscribe(world: World, wanted: Subscription): void {
  if (world.reportSubscriptions.some(isSame(wanted))) return
  const { userId, companyId, report_id } = wanted
  world.reportSubscriptions.push({ userId, companyId, report_id })
  sendIssue(world, wanted, report_id)
}

function askForReport(world: World, request: World['reportRequests'][number]): void {
  const { report_name, report_intro } = reportNamed(request.report_id)
  world.reportRequests.push(request)
  tellAdministrators(world, request, {
    genre: 4,
    url: '/pages/mine/reportDetail',
    app_name: '报表订阅申请',
    title: `${usernameOf(world, request.userId)}申请订阅${report_name}`,
    content: [{ key: '报表简介', value: report_intro, is_row: 1 }],
  })
}

function statusOf(world: World, wanted: Subscription): number {
  if (world.reportSubscriptions.some(isSame(wanted))) return 100
  return world.reportRequests.some((request) => isSame(wanted)(request) && request.status === 0) ? 0 : 200
}

const requests = queue(
  (world) => world.reportRequests,
  0,
  (world, { id, status, userId, report_id }): ReportSubscriptionRequest => {
    const { report_name, report_intro } = reportNamed(report_id)
    return { id, status, user: contactOf(world, userId), info: { report_name, report_intro } }
  },
)

function decide(call: Call) {
  const decided = requests.named(call, 'ids')
  const answer = decideRights(
    call,
    decided,
    ({ report_id }) => `订阅【${reportNamed(report_id).report_name}】`,
  )
  for (const request of decided) if (request.status === 100) subscribe(call.world, request)
  return answer
}

/** What everybody has got so far, and how long ago. */
const FIRST_ISSUES: [report_id: string, age: number][] = [
  ['5', 6 * DAY],
  ['7', 3 * DAY],
  ['10', DAY],
  ['4', 8 * HOUR],
]

export const reports = {
  world: () => ({ reportRequests: [], reportSubscriptions: [] }),

  seed(world) {
    const { clerk, projectHead } = DEMO_PEOPLE
    seedFindings(world)
    const by = ({ id: userId }: { id: string }, report_id: string) =>
      ({ id: nextId(world), userId, companyId: QINGLING, report_id }) as const
    const asked = by(projectHead, '4')
    for (const { userId, companyId } of world.memberships)
      for (const [report_id, age] of FIRST_ISSUES) {
        const wanted = { userId, companyId, report_id }
        if (isSame(wanted)(asked)) continue
        world.reportSubscriptions.push(wanted)
        sendIssue(world, wanted, report_id, world.now() - age)
      }
    world.reportRequests.push({ ...by(clerk, '7'), status: 100 })
    askForReport(world, { ...asked, status: 0 })
  },

  answers: {
    api: {
      'GET /api/report/info': (call) => ({ data: readIssue(call) }),

      'GET /api/subscribe/lists'(call) {
        const { id: userId, currentCompanyId: companyId } = signedInUser(call)
        return {
          data: {
            report_list: REPORTS.map(({ isFree, url, draw, ...report }) => ({
              ...report,
              status: statusOf(call.world, { userId, companyId, report_id: report.report_id }),
            })),
            group_list: REPORT_GROUPS,
          } satisfies ReportCatalog,
        }
      },

      'POST /api/subscribe/scribe'(call) {
        const { world } = call
        const { id: userId, currentCompanyId: companyId } = signedInUser(call)
        const { report_id, isFree } = reportNamed(text(call, 'report_id'))
        const wanted = { userId, companyId, report_id }
        if (!companyId) throw new Refusal('请先加入企业')
        if (oneOf(call, 'type', ['y', 'n']) === 'n') {
          world.reportSubscriptions = world.reportSubscriptions.filter((held) => !isSame(wanted)(held))
          return { msg: '已取消订阅', data: { status: 200 } }
        }
        if (statusOf(world, wanted) === 0) throw new Refusal('您已申请订阅该报表，请等待审批')
        if (isFree) subscribe(world, wanted)
        else askForReport(world, { ...wanted, id: nextId(world), status: 0 })
        return { msg: isFree ? '订阅成功' : '已提交申请', data: { status: statusOf(world, wanted) } }
      },

      'GET /api/subscribe/audit_list': requests.list,
      'GET /api/subscribe/audit_detail': requests.detail,
      'POST /api/subscribe/audit': decide,
    },

    ms: {
      /** Draws up the report of the day, unless it is there. */
      'GET /ms/msg/report'(call) {
        const [userId, companyId] = [ownId(call), text(call, 'cid')]
        const isThere = askedMessages(call, 'report').some(
          ({ skip_id }) => skip_id === issueId('1', call.world.now(), companyId),
        )
        if (!companyId || isThere) return { data: [] }
        return { data: [sendIssue(call.world, { userId, companyId }, '1')].filter(readFilter(call)) }
      },
    },
  },
} satisfies Area

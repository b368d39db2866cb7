// Who may see which projects, and which tabs of their overview.
import type { ProjectTabGrant, ProjectTabKey, VisibleList } from '@/server/types'
import { Refusal, signedInUser, type Answers, type Call } from '../../call.ts'
import { ROLES } from '../../people.ts'
import type { World } from '../../world.ts'
import { findMembership, isAdministrator } from '../companies/world.ts'
import { projectOf } from './world.ts'

export const TABS: Record<ProjectTabKey, string> = {
  survey: '概况',
  cost: '成本',
  fund: '资金',
  contract: '合同经营',
  material: '材料',
  labor: '劳务',
  sub: '分包',
  invoice: '发票',
}

const KEYS = Object.keys(TABS) as ProjectTabKey[]

interface Visibility {
  visible_person: VisibleList
  visible_role: VisibleList
}

/** The administrators see everything; anybody else what names them or one of their roles. */
function sees({ world, ...call }: Call, visibility: Visibility | undefined): boolean {
  const { id, currentCompanyId } = signedInUser({ world, ...call })
  const membership = findMembership(world, id, currentCompanyId)
  if (!membership) return false
  const names = (list: VisibleList = []) => list.flatMap((entry) => Object.keys(entry))
  return (
    isAdministrator(membership) ||
    names(visibility?.visible_person).includes(id) ||
    names(visibility?.visible_role).some((role) => membership.roleIds.includes(role))
  )
}

function authorityOf(call: Call) {
  const { currentCompanyId } = signedInUser(call)
  return call.world.projectAuthorities.find(({ companyId }) => companyId === currentCompanyId)
}

export const seesProjects = (call: Call) => sees(call, authorityOf(call)?.project[0])

export function grantsOf(call: Call): ProjectTabGrant[] {
  const entries = authorityOf(call)?.tab ?? []
  const isGranted = (key: ProjectTabKey) =>
    sees(
      call,
      entries.find(({ authority_type }) => authority_type === key),
    )
  return KEYS.filter(isGranted).map((key) => ({ key, title: TABS[key] }))
}

/** Answers that belong to tabs of the overview: only somebody who may open one of these gets them. */
export function behindTabs(tabs: ProjectTabKey[], answers: Answers): Answers {
  return Object.fromEntries(
    Object.entries(answers).map(([path, answer]) => [
      path,
      (call: Call) => {
        if (!grantsOf(call).some(({ key }) => tabs.includes(key)))
          throw new Refusal(`您没有【${TABS[tabs[0] ?? 'survey']}】的查看权限`)
        return answer(call)
      },
    ]),
  )
}

export const rightAnswers: Answers = {
  'GET /api/project_authority/tab'(call) {
    projectOf(call)
    return { data: grantsOf(call) }
  },
}

/** The project heads see all of it, everybody else on site what concerns the work there. */
export function seedRights(world: World): void {
  const role = (...names: (keyof typeof ROLES)[]) => names.map((name) => ({ [ROLES[name]]: name }))
  for (const { id: companyId } of world.companies) {
    const guests = world.users.filter(({ id }) => findMembership(world, id, companyId)?.roleIds.length === 0)
    world.projectAuthorities.push({
      companyId,
      tab: KEYS.map((authority_type) => ({
        authority_type,
        visible_person: [],
        visible_project: [],
        visible_role: role(
          '项目负责人',
          ...(['survey', 'labor'].includes(authority_type) ? ['员工' as const] : []),
        ),
      })),
      project: [
        {
          project_type: 'all',
          visible_person: guests.map(({ id, username }) => ({ [id]: username })),
          visible_role: role('项目负责人', '财务人员', '员工'),
        },
      ],
    })
  }
}

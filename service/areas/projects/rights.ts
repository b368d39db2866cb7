// Who may see which projects, and which tabs of their overview.
import type { ProjectTabGrant, ProjectTabKey, VisibleList } from '@/server/types'
import { tabDataMapping } from '../../../src/features/projects/tabDataMapping.ts'
import { Refusal, signedInUser, type Answers, type Call } from '../../call.ts'
import { ROLES } from '../../people.ts'
import type { World } from '../../world.ts'
import { findMembership, isAdministrator } from '../companies/world.ts'
import { projectOf } from './world.ts'

/**
 * The order of the mapping is the order in which the tabs are granted and seeded.
 */
const KEYS = Object.keys(tabDataMapping) as ProjectTabKey[]

interface Visibility {
  visible_person: VisibleList
  visible_role: VisibleList
  visible_project?: VisibleList
}

/** The caller's roles on the staff of the project that the call is about. */
function projectRoles({ world, fields }: Call, userId: string): string[] {
  // Only staff with status 1 count, and only on the project named in the call's `project_sn`, so
  // the same person may see a tab on one project and not on the next.
  return world.projectStaff
    .filter((held) => held.user_id === userId && held.staff_status === 1)
    .filter(({ project_sn }) => project_sn === fields.project_sn)
    .map(({ role_id }) => role_id)
}

/** The administrators see everything; anybody else what names them or one of their roles. */
function sees(call: Call, visibility: Visibility | undefined): boolean {
  // Everything is judged within the caller's current company: who is no member there sees nothing,
  // and where no visibility is recorded only administrators see anything.
  const { id, currentCompanyId } = signedInUser(call)
  const membership = findMembership(call.world, id, currentCompanyId)
  if (!membership || !visibility) return membership !== undefined && isAdministrator(membership)
  // The entries are objects with an id as key and a name as value, so it is the keys that are
  // compared. A missing list names nobody.
  const namesAny = (list: VisibleList = [], own: string[]) =>
    list.some((entry) => Object.keys(entry).some((name) => own.includes(name)))
  return (
    isAdministrator(membership) ||
    namesAny(visibility.visible_person, [id]) ||
    namesAny(visibility.visible_role, membership.roleIds) ||
    namesAny(visibility.visible_project, projectRoles(call, id))
  )
}

function authorityOf(call: Call) {
  const { currentCompanyId } = signedInUser(call)
  return call.world.projectAuthorities.find(({ companyId }) => companyId === currentCompanyId)
}

/**
 * An entry without a `project_type` is taken as one for `all`.
 */
export const seesProjects = (call: Call) =>
  sees(
    call,
    authorityOf(call)?.project.find(({ project_type = 'all' }) => project_type === 'all'),
  )

/**
 * Worked out afresh on each call, so a change of rights or staff takes effect at once. A tab
 * without an entry is left to the administrators.
 */
export function grantsOf(call: Call): ProjectTabGrant[] {
  const entries = authorityOf(call)?.tab ?? []
  const isGranted = (key: ProjectTabKey) =>
    sees(
      call,
      entries.find(({ authority_type }) => authority_type === key),
    )
  return KEYS.filter(isGranted).map((key) => ({ key, title: tabDataMapping[key] }))
}

/** Answers that belong to tabs of the overview: only somebody who may open one of these gets them. */
export function behindTabs(tabs: ProjectTabKey[], answers: Answers): Answers {
  // Keeps the paths and wraps each answer. The check sits inside the new function because the
  // caller is known only when a call comes in, and it runs before the answer does any work.
  return Object.fromEntries(
    Object.entries(answers).map(([path, answer]) => [
      path,
      (call: Call) => {
        // One granted tab out of `tabs` is enough; the refusal names the first of them.
        if (!grantsOf(call).some(({ key }) => tabs.includes(key)))
          throw new Refusal(`您没有【${tabDataMapping[tabs[0] ?? 'survey']}】的查看权限`)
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
  // Builds the lists in the shape that `sees` reads: the role's id as key, its name as value.
  const role = (...names: (keyof typeof ROLES)[]) => names.map((name) => ({ [ROLES[name]]: name }))
  for (const { id: companyId } of world.companies) {
    // Members who hold no role at all. A list of roles could never reach them, so they are named
    // in person below and see the projects but no tabs. Users outside the company give `undefined`
    // here and are left out.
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

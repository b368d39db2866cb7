// Who may see something: lists of people and roles, each entry an id with its name.
import type { PersonPickResult } from '@/engines/people'
import type { VisibleList } from '@/server'

export const LISTS = {
  visible_person: { title: '具体人员可见', source: 'members', nameKey: 'username' },
  visible_project: { title: '项目角色可见', source: 'projectRoles', nameKey: 'role_name' },
  visible_role: { title: '角色可见', source: 'companyRoles', nameKey: 'role_name' },
} as const

export type ListName = keyof typeof LISTS

/** Keys that the app does not know are kept, and sent back to the server. */
export type Visibility = Partial<Record<ListName, VisibleList>>

export const writeList = (visibility: Visibility, name: ListName, list: VisibleList) =>
  void (visibility[name] = list)

/** Of one tab's lists, or of an entry in them. */
export const keyOf = ({ authority_type, project_type, ...entry }: Record<string, unknown>) =>
  authority_type ?? project_type ?? Object.keys(entry).join()

export const entriesIn = (list: VisibleList = []) =>
  list.flatMap((entry) => Object.entries(entry).map(([id, name]) => ({ id, name })))

export const chosenFor = (name: ListName, list?: VisibleList) =>
  entriesIn(list).map((entry) => ({ id: entry.id, [LISTS[name].nameKey]: entry.name }))

export const listOf = ({ person }: PersonPickResult): VisibleList =>
  person.map(({ id, username, role_name }) => ({ [id]: username ?? role_name ?? '' }))

// An attendance group in its editor. Each shift of the group is a card, and each weekday holds the id of its card.
import { uuid } from '@/lib'
import type { PersonPickResult } from '@/engines/people'
import type { KeyOf } from '@/saving'
import type {
  AttendGroup,
  GroupDepartment,
  GroupDepartmentNode,
  GroupForm,
  GroupInfo,
  GroupPerson,
  ShiftRow,
  Weekday,
} from '@/server'
import { shiftRow } from '../rules/shiftPoints'
import { DAYS, everyDay } from '../rules/weekdays'

export interface Members {
  /** The departments, each with its chosen people. */
  depart: GroupDepartmentNode[]
  person: GroupPerson[]
}

export interface GroupDraft extends Omit<AttendGroup, 'id' | 'owner'> {
  owner: GroupForm['owner']
  user: Members
  cards: ShiftRow[]
}

/** The id of a card without a shift begins like this. */
const NO_SHIFT = /^no-field/
export const newCard = (key = uuid()): ShiftRow =>
  shiftRow({ id: `no-field${key}`, name: '请设置', section: [] })

export const newGroup = (): GroupDraft => ({
  group_name: '',
  owner: { id: '', username: '' },
  ...everyDay(() => ''),
  skip_holidays: 1,
  enable_outside_check: 1,
  enable_outside_remark: 1,
  enable_outside_camera: 1,
  location: [],
  user: { depart: [], person: [] },
  // The id is the same in every new group. With another id, the card would stand there twice after a reload.
  cards: [newCard('')],
})

export const departmentName = ({ depart_id, depart_name }: GroupDepartment) =>
  depart_id ? depart_name : '无部门'

/** Some servers give people a list of children, too. */
export const isPerson = (entry: GroupPerson | GroupDepartmentNode): entry is GroupPerson => 'user_id' in entry

export function peopleIn(level: GroupDepartmentNode['child']): GroupPerson[] {
  return level.flatMap((entry) => (isPerson(entry) ? [entry] : peopleIn(entry.child)))
}

export function readGroup(stored: GroupInfo): GroupDraft {
  const { group_name, owner, location, group_user, shift_list } = stored
  return {
    group_name,
    owner: owner ?? { id: '', username: '' },
    ...everyDay((day) => stored[day]),
    skip_holidays: stored.skip_holidays,
    enable_outside_check: stored.enable_outside_check,
    enable_outside_remark: stored.enable_outside_remark,
    enable_outside_camera: stored.enable_outside_camera,
    location,
    user: { depart: group_user, person: peopleIn(group_user) },
    cards: shift_list.map(shiftRow),
  }
}

export function membersFrom({ depart, person }: PersonPickResult): Members {
  const personOf = ({ id, user_id = id, username = '', avatar }: PersonPickResult['person'][number]) => ({
    user_id,
    username,
    avatar,
  })
  return {
    depart: depart.map((one) => ({ ...one, child: one.child.map(personOf) })),
    person: person.map(personOf),
  }
}

export function toggleDay(draft: GroupDraft, day: Weekday, { id }: ShiftRow): void {
  draft[day] = draft[day] === id ? '' : id
}

function moveDays(draft: GroupDraft, from: ShiftRow, to: string): void {
  for (const day of DAYS) if (draft[day] === from.id) draft[day] = to
}

/** If another card has the same shift already, the two become one. */
export function chooseShift(draft: GroupDraft, card: ShiftRow, shift: ShiftRow): void {
  moveDays(draft, card, shift.id)
  draft.cards = draft.cards
    .filter(({ id }) => id === card.id || id !== shift.id)
    .map((held) => (held.id === card.id ? shift : held))
}

export function removeCard(draft: GroupDraft, card: ShiftRow): void {
  moveDays(draft, card, '')
  draft.cards = draft.cards.filter(({ id }) => id !== card.id)
}

/** A place has no id, so its position tells it from others. */
export const keyInGroup: KeyOf = ({ id, user_id, depart_id, longitude, latitude }) =>
  id ?? user_id ?? depart_id ?? [longitude, latitude].join()

const shiftOn = (draft: GroupDraft, day: Weekday) => (NO_SHIFT.test(draft[day]) ? '' : draft[day])

export const faultOf = (draft: GroupDraft) =>
  DAYS.some((day) => shiftOn(draft, day)) ? undefined : '请正确设置【规则】'

export function toForm(group: GroupDraft): GroupForm {
  const { cards, user, ...draft } = group
  const days = everyDay((day) => shiftOn(group, day))
  const depart = user.depart.map(({ depart_id, depart_name, isJoin }) => ({
    depart_id,
    depart_name: depart_id ? depart_name : '没有部门的人员',
    isJoin,
  }))
  const person = user.person.map(({ user_id, username, avatar }) => ({ user_id, username, avatar }))
  return { ...draft, ...days, user: person.length > 0 ? { depart, person } : { depart: [], person: [] } }
}

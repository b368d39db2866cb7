import { expect, test } from 'vitest'
import { shiftRow } from '../rules/shiftPoints'
import { DAYS } from '../rules/weekdays'
import { chooseShift, faultOf, mergeGroup, newCard, newGroup, removeCard } from './group'
import { toForm, toggleDay, type GroupDraft, type Members } from './group'

const shift = (id: string) => shiftRow({ id, name: id, section: [] })

/** Monday and Tuesday belong to the day shift, Wednesday to the night shift, Thursday to a card without a shift. */
function startWeek(): GroupDraft {
  const draft = { ...newGroup(), cards: [shift('day'), shift('night'), newCard()] }
  const [day, night, open] = draft.cards
  if (!day || !night || !open) throw new Error('A card is missing')
  for (const [weekday, card] of [
    ['monday', day],
    ['tuesday', day],
    ['wednesday', night],
    ['thursday', open],
  ] as const)
    toggleDay(draft, weekday, card)
  return draft
}

const daysOf = (draft: GroupDraft) =>
  faultOf(draft) ? undefined : DAYS.map((day) => toForm(draft)[day] || '-').join(' ')

test.each<[string, (draft: GroupDraft) => void, string | undefined, number]>([
  ['as it was set', () => undefined, 'day day night - - - -', 3],
  ['on another card', (draft) => toggleDay(draft, 'monday', shift('night')), 'night day night - - - -', 3],
  ['tapped again', (draft) => toggleDay(draft, 'monday', shift('day')), '- day night - - - -', 3],
  [
    'with another shift',
    (draft) => chooseShift(draft, shift('day'), shift('late')),
    'late late night - - - -',
    3,
  ],
  [
    'with the shift of another card',
    (draft) => chooseShift(draft, shift('day'), shift('night')),
    'night night night - - - -',
    2,
  ],
  [
    'with the same shift again',
    (draft) => chooseShift(draft, shift('day'), shift('day')),
    'day day night - - - -',
    3,
  ],
  ['without a card', (draft) => removeCard(draft, shift('day')), '- - night - - - -', 2],
  [
    'without any shift',
    (draft) => draft.cards.slice(0, 2).forEach((card) => removeCard(draft, card)),
    undefined,
    1,
  ],
])('a week %s', (_, change, days, cards) => {
  const draft = startWeek()
  change(draft)
  expect(daysOf(draft)).toBe(days)
  expect(draft.cards).toHaveLength(cards)
})

test('people without a department are sent under a name of their own, and none without people', () => {
  const draft = startWeek()
  draft.user.depart = [{ depart_id: '', depart_name: '无部门', isJoin: 1, child: [] }]
  expect(toForm(draft).user).toEqual({ depart: [], person: [] })
  draft.user.person = [{ user_id: '1', username: '赵铁柱' }]
  expect(toForm(draft).user.depart).toMatchObject([{ depart_id: '', depart_name: '没有部门的人员' }])
})

test('what two people have made of a group comes together, place by place and person by person', () => {
  const place = (longitude: number, offset: number) => ({
    longitude,
    latitude: 30,
    title: `${longitude}`,
    address: '',
    offset,
  })
  const members = (isJoin: 0 | 1, ...ids: string[]): Members => ({
    depart: [{ depart_id: '', depart_name: '无部门', isJoin, child: [] }],
    person: ids.map((user_id) => ({ user_id, username: user_id })),
  })
  const loaded = { ...startWeek(), location: [place(1, 50), place(2, 50)], user: members(1, '1', '2') }
  const own = { ...loaded, location: [place(1, 99), place(2, 50), place(3, 50)], user: members(1, '2', '3') }
  const present = { ...loaded, location: [place(1, 50)], user: members(0, '1', '2', '4') }
  // They are the same people, described in another way.
  for (const person of own.user.person) Object.assign(person, { avatar: '' })
  const merged = mergeGroup({ loaded, own, present })
  expect(merged.location).toEqual([place(1, 99), place(3, 50)])
  expect(merged.user.person.map(({ user_id }) => user_id)).toEqual(['2', '4', '3'])
  expect(merged.user.depart).toMatchObject([{ isJoin: 0 }])
})

test('a card that somebody else has removed stays for the days that it has been given since', () => {
  const [loaded, own, present] = [startWeek(), startWeek(), startWeek()]
  toggleDay(own, 'friday', shift('night'))
  removeCard(present, shift('night'))
  const merged = mergeGroup({ loaded, own, present })
  expect(daysOf(merged)).toBe('day day - - night - -')
  expect(merged.cards.map(({ id }) => id)).toContain('night')
})

test('a new group that was begun before a reload comes back with its days', () => {
  const own = newGroup()
  if (own.cards[0]) toggleDay(own, 'monday', own.cards[0])
  expect(mergeGroup({ loaded: newGroup(), own, present: newGroup() })).toEqual(own)
})

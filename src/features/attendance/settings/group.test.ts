import { expect, test } from 'vitest'
import { mergeData } from '@/saving'
import type { GroupInfo } from '@/server'
import { shiftRow } from '../rules/shiftPoints'
import { DAYS } from '../rules/weekdays'
import {
  chooseShift,
  faultOf,
  keyInGroup,
  newCard,
  newGroup,
  readGroup,
  removeCard,
  toForm,
  toggleDay,
} from './group'
import type { GroupDraft } from './group'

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

test('what nobody has changed is sent as it was stored', () => {
  const stored = {
    skip_holidays: 0,
    enable_outside_check: 1,
    enable_outside_remark: 0,
    enable_outside_camera: 1,
  }
  const group = { ...newGroup(), ...stored, group_user: [], shift_list: [] } as unknown as GroupInfo
  expect(toForm(readGroup(group))).toMatchObject(stored)
})

test('people without a department are sent under a name of their own, and none without people', () => {
  const draft = startWeek()
  draft.user.depart = [{ depart_id: '', depart_name: '无部门', isJoin: 1, child: [] }]
  expect(toForm(draft).user).toEqual({ depart: [], person: [] })
  draft.user.person = [{ user_id: '1', username: '赵铁柱' }]
  expect(toForm(draft).user.depart).toMatchObject([{ depart_id: '', depart_name: '没有部门的人员' }])
})

test('the people and places that two managers have added to a group all stay', () => {
  const place = (longitude: number) => ({ longitude, latitude: 30, title: '', address: '', offset: 50 })
  const group = (people: string[], places: number[]): GroupDraft => ({
    ...newGroup(),
    location: places.map(place),
    user: { depart: [], person: people.map((user_id) => ({ user_id, username: user_id })) },
  })
  const versions = {
    loaded: group(['1'], [1]),
    own: group(['1', '2'], [1, 2]),
    present: group(['1', '3'], [1, 3]),
  }
  expect(mergeData(versions, keyInGroup)).toMatchObject(group(['1', '3', '2'], [1, 3, 2]))
})

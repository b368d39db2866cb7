import { expect, test } from 'vitest'
import type { VideoRepository } from '@/server'
import {
  isSameChoice,
  NO_CHOICE,
  searchOf,
  tapLabel,
  tapRepository,
  tapSort,
  type VideoChoice,
} from './videoChoice'

const repositories: VideoRepository[] = [
  { id: '1', repository_name: '安全', label: ['普通员工', '管理员', '领导层'], detail: [] },
  { id: '2', repository_name: '质量', label: { a: '项目工人' }, detail: [] },
]

const afterTaps = (...taps: ((choice: VideoChoice) => VideoChoice)[]) =>
  taps.reduce((choice, tap) => tap(choice), NO_CHOICE)
const sort =
  (...pair: Parameters<typeof tapSort>[1]) =>
  (choice: VideoChoice) =>
    tapSort(choice, pair)
const repository = (name: string) => (choice: VideoChoice) => tapRepository(choice, name)
const label = (name: string) => (choice: VideoChoice) => tapLabel(choice, name)

const choices = (...field_value: string[]) => ({ field_type: 'Choice', field_value })

test.each([
  [
    'one sort',
    [sort('play_num', 'desc'), sort('publish_time', 'asc')],
    { publish_time: { field_type: 'Sort', field_value: 'asc' } },
  ],
  ['a sort tapped twice', [sort('play_num', 'desc'), sort('play_num', 'desc')], undefined],
  [
    'labels in their own order',
    [repository('安全'), label('领导层'), label('普通员工')],
    { repository_name: choices('安全'), data_label: choices('普通员工', '领导层') },
  ],
  [
    'another classification without the old labels',
    [repository('安全'), label('管理员'), repository('质量')],
    { repository_name: choices('质量') },
  ],
  [
    'labels from a record',
    [repository('质量'), label('项目工人')],
    { repository_name: choices('质量'), data_label: choices('项目工人') },
  ],
  [
    'a label tapped twice',
    [repository('安全'), label('管理员'), label('管理员')],
    { repository_name: choices('安全') },
  ],
])('the search has %s', (_case, taps, search) => {
  expect(searchOf(afterTaps(...taps), repositories)).toEqual(search)
})

test('the same labels in another order are another choice', () => {
  const [one, other] = [
    ['管理员', '领导层'],
    ['领导层', '管理员'],
  ].map((names) => afterTaps(repository('安全'), ...names.map(label))) as [VideoChoice, VideoChoice]
  expect([isSameChoice(one, { ...one }), isSameChoice(one, other)]).toEqual([true, false])
})

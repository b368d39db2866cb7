import { expect, test } from 'vitest'
import type { AddressEntry } from '@/server'
import { chosenIn, pickResult } from './personPick'

/** 钱's member id is 赵's user id, and that of a department without people. 孙 stands at the top, and 李 in two departments. */
const person = (user_id: string, id: string, username: string): AddressEntry => ({ id, user_id, username })
const tree = (): AddressEntry[] => [
  {
    id: '20',
    depart_name: '工程部',
    child: [
      { id: '3', depart_name: '一组', child: [person('9', 'm9', '赵'), person('x', 'mx', '李')] },
      person('10', '9', '钱'),
    ],
  },
  { id: '30', depart_name: '财务部', child: [person('x', 'mx', '李')] },
  person('2', 'm2', '孙'),
  { id: '9', depart_name: '安全部' },
]

const namesOf = (entries: AddressEntry[]) => entries.map(({ username }) => username).join('')

test('a present choice is held as the person whom it names', () => {
  const chosen = chosenIn(tree(), [
    { id: '9', username: '钱' },
    { user_id: '9', username: '赵' },
    { user_id: '77', username: '离职者' },
  ])
  expect(chosen.map(({ user_id }) => user_id)).toEqual(['10', '9', '77'])
})

test('what the choice knows of somebody stays, and the company’s data are the newest', () => {
  const [held] = chosenIn(tree(), [{ user_id: '9', username: '旧名', ...{ read: 1 } }])
  expect(held).toMatchObject({ username: '赵', read: 1 })
})

test('the answer groups by the department of the tick, with whole numbers first', () => {
  const all = tree()
  const [site, money, top] = all
  const [group, second] = site?.child ?? []
  const picked = [...(money?.child ?? []), second, top, group?.child?.[0]].filter(
    (entry) => entry !== undefined,
  )
  const { person: people, depart } = pickResult(all, picked)
  expect(namesOf(people)).toBe('孙赵钱李')
  expect(depart.map(({ depart_id, depart_name, child }) => [depart_id, depart_name, namesOf(child)])).toEqual(
    [
      ['3', '一组', '赵'],
      ['20', '工程部', '钱'],
      ['30', '财务部', '李'],
      ['', '', '孙'],
    ],
  )
})

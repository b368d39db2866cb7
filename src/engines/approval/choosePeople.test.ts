import { expect, test } from 'vitest'
import { peopleOf } from './choosePeople'

test('a department gives everybody below it, in the order of the tree and once', () => {
  const person = (id: string) => ({ id, username: id })
  const team = { id: 'a', depart_name: '班组', child: [person('b'), person('c')] }
  const site = { id: 'x', depart_name: '项目部', child: [person('a'), team, { id: 'y', depart_name: '空' }] }
  expect(peopleOf([person('c'), site, person('b')]).map(({ user_id }) => user_id)).toEqual(['c', 'a', 'b'])
})

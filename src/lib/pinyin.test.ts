import { expect, test } from 'vitest'
import { paixu } from './pinyin'

test('items are grouped by their first letter, a surname read as a surname', async () => {
  const items = [
    { name: '钢筋' },
    { name: 'anchor' },
    { name: '123' },
    { username: '曾工' },
    { name: '高强' },
    {},
  ]
  const groups = await paixu(items)
  expect(groups.map(({ letter, contacts }) => `${letter}${contacts.length}`)).toEqual([
    'G2',
    'A1',
    '#2',
    'Z1',
  ])
})

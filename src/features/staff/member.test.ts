import { expect, test } from 'vitest'
import { fromIdCard } from './member'

test.each([
  [
    { birth: '1992-01-05', sex: '女', id_card: '33' },
    { birth: '1992-01-05', sex: 2, idcard: '33' },
  ],
  [
    { username: '钱多多', sex: '男', birth: '' },
    { username: '钱多多', sex: 1 },
  ],
  [{ username: '', sex: '', birth: '', id_card: '' }, {}],
] as const)('%j fills in %j', (card, filled) => {
  expect(fromIdCard(card)).toEqual(filled)
})

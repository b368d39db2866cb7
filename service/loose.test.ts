// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { loosen, LOOSENESSES } from './loose.ts'

vi.mock('./untold.ts', () => ({ UNTOLD: { '/notes': 'list.user.phone' } }))

test('a loose answer differs in form alone, and not in what people have entered', () => {
  const answer = {
    list: [{ id: '12', user_ids: ['1', 'a2'], tax_id: '330106000000001', user: { phone: '1', name: '' } }],
    total_num: 3,
    unreadNum: 3,
    status: 3,
    sort: [],
    table: { value: '', rowData: [] },
    record: {
      main: { id: '5', note: '', files: [{ id: '7', url: '' }] },
      rows: [{ id: '6', price: 1, note: '' }],
      others: [],
    },
  }
  const before = structuredClone(answer)
  expect(loosen(answer, '/notes', LOOSENESSES)).toEqual({
    list: [{ id: 12, user_ids: [1, 'a2'], tax_id: '330106000000001', user: { name: null } }],
    total_num: '3',
    unreadNum: 3,
    status: 3,
    sort: null,
    table: { value: '', rowData: null },
    record: {
      main: { id: '5', note: '', files: [{ id: 7, url: '' }] },
      rows: [{ id: 6, price: 1, note: '' }],
      others: null,
    },
  })
  expect([answer, loosen(answer, '/notes', [])]).toEqual([before, before])
})

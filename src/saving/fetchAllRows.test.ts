import { expect, test } from 'vitest'
import { fetchAllRows } from './fetchAllRows'

test('all rows come in their order, whatever the number of pages', async () => {
  const rows = ['a', 'b', 'c', 'd']
  const fetchPage = (page: number) =>
    Promise.resolve({ data: { list: rows.slice(page - 1, page), page, last_page: rows.length } })
  expect(await fetchAllRows(fetchPage)).toEqual(rows)
})

import { expect, test } from 'vitest'
import { fetchAllRows, isOnNoPage } from './isOnNoPage'

test.each([
  ['b', 2, false, 2],
  ['c', 2, true, 2],
  // An answer that names no end is followed to an empty page.
  ['c', undefined, true, 3],
])('%s, in a list of %s pages: %s', async (wanted, last_page, expected, asked) => {
  const pages: number[] = []
  function fetchPage(page: number) {
    pages.push(page)
    return Promise.resolve({ data: { list: [['a'], ['b']][page - 1], last_page } })
  }
  expect(await isOnNoPage(fetchPage, (row) => row === wanted)).toBe(expected)
  expect(pages).toHaveLength(asked)
})

test('all rows come in their order, whatever the number of pages', async () => {
  const rows = ['a', 'b', 'c', 'd']
  const fetchPage = (page: number) =>
    Promise.resolve({ data: { list: rows.slice(page - 1, page), page, last_page: rows.length } })
  expect(await fetchAllRows(fetchPage)).toEqual(rows)
})

import { expect, test } from 'vitest'
import { pageTable } from './pages'
import table from './pages?raw'

const files = Object.entries(pageTable).flatMap(([room, pages]) =>
  Object.keys(pages).map((path) => ({ path, file: `./${room}/${path}.vue` })),
)

test('each page stands in one room', () => {
  expect(new Set(files.map(({ path }) => path)).size).toBe(files.length)
})

test('every page has its file where the table looks for it, and every file its row', () => {
  const found = import.meta.glob(['./**/{pages,components/kw-*}/**/*.vue', '!./features/developer/**'])
  expect(files.map(({ file }) => file).sort()).toEqual(Object.keys(found).sort())
})

test('the table says what the headers say', () => {
  const sources = import.meta.glob<string>('./**/pages/**/*.vue', {
    query: '?raw',
    import: 'default',
    eager: true,
  })
  const rows = table.split(/^ {4}'/m)
  const untold = files.filter(({ path, file }) => {
    const title = /Header\s[^>]*(?<![:-])title-text="([^"]+)"/.exec(sources[file] ?? '')?.[1]
    return title && !rows.some((row) => row.startsWith(`${path}'`) && row.includes(title))
  })
  expect(untold).toEqual([])
})

import { expect, test } from 'vitest'
import { pageDefinitions } from './pageFiles'
import { pages as pageFiles } from './pageImports'
import { pageTable } from './pages'
import table from './pages?raw'

const files = Object.entries(pageTable).flatMap(([room, pages]) =>
  Object.keys(pages).map((path) => ({ path, file: `./${room}/${path}.vue` })),
)

test('each page stands in one room', () => {
  expect(new Set(files.map(({ path }) => path)).size).toBe(files.length)
})

test('every page file stands where the table looks for it', () => {
  const found = Object.keys(import.meta.glob(['./**/pages/**/*.vue', '!./features/developer/**']))
  expect(files.map(({ file }) => file)).toEqual(expect.arrayContaining(found))
})

test('a page can be fetched exactly where it has a file', () => {
  const fetched = Object.entries(pageDefinitions()).flatMap(([path, { load }]) => (load ? [path] : []))
  expect(fetched).toEqual(files.filter(({ file }) => file in pageFiles).map(({ path }) => path))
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

import { expect, test } from 'vitest'
import { pageDefinitions } from './pageFiles'
import { pages as pageFiles } from './pageImports'
import { pageTable } from './pages'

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

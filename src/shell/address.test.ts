import { expect, test } from 'vitest'
import { readAddress } from './address'

const data = { name: '甲&乙 #1 = 100%', code: '%41', id: '7' }
const json = JSON.stringify(data)

test.each([
  ['raw', json],
  ['encoded', encodeURIComponent(json)],
  ['encoded twice', encodeURIComponent(encodeURIComponent(json))],
])('data that is %s arrives unchanged and wins over single parameters', (_form, text) => {
  expect(readAddress(`/pages/a?id=1&data=${text}&examineType=true`)).toEqual({
    path: 'pages/a',
    query: { ...data, examineType: 'true' },
  })
})

test.each([
  ['#/pages/a', {}],
  ['pages/a?name=%E9%92%A2&&id=007&rate=5%', { name: '钢', id: '007', rate: '5%' }],
  ['pages/a?data={%22rate%22:%22100%%22}', { rate: '100%' }],
  ['pages/a?pageData={"id":"7"}', { pageData: { id: '7' } }],
  ['pages/a?data={broken&id=1', { data: '{broken', id: '1' }],
])('%s', (address, query) => {
  expect(readAddress(address)).toEqual({ path: 'pages/a', query })
})

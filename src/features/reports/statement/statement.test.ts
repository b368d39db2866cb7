import { expect, test } from 'vitest'
import type { WsTableColumn } from '@/server'
import { statementChart } from './statementChart'
import { cellOf, sumOf, tagOf } from './table'

const column = (more: Partial<WsTableColumn> = {}): WsTableColumn => ({
  key: 'a',
  label: '',
  isSum: true,
  measureFormat: 'money',
  measureMonad: '元',
  ...more,
})
const fixed = { isFixed: true }

test.each([
  [column(), 1234.567, '1,234.57元'],
  [column(), '-1234.5', '-1,234.50元'],
  [column(fixed), 1234.5, '1234.5'],
  [column({ measureFormat: 'odd' }), 1234.5, '1234.5元'],
  [column(), '0', '-'],
  [column(fixed), null, '-'],
])('%o shows %o as %s', (shown, a, text) => {
  expect(cellOf(shown, { a })).toBe(text)
})

test.each([
  [column(), [0.1, '0.2'], '0.30元'],
  [column(), ['', null, 'x', 2], '2.00元'],
  [column(), [0, 0], '0.00元'],
  [column(fixed), [0, 0], '-'],
  [column({ isSum: false }), [1], '-'],
])('%o sums up %o as %s', (summed, values, text) => {
  expect(
    sumOf(
      summed,
      values.map((a) => ({ a })),
    ),
  ).toBe(text)
})

test('a tag says what its value stands for', () => {
  const options = [
    { label: '正常', value: 'Y' },
    { label: '在建', value: '1' },
  ]
  const tagged = column({ filter: { options } })
  expect(['Y', 'N', 1].map((a) => tagOf(tagged, { a }))).toEqual(['正常', '未知', '在建'])
})

test("a chart's axis is named after the unit of its labels, and a ranking lies on its side", () => {
  const axis = (formatter: string) => ({ axisLabel: { formatter } })
  expect(
    statementChart({ element: 'Pillar', yAxis: [axis('{value} 万人'), axis('{value}%'), {}] }),
  ).toMatchObject({
    yAxis: [{ name: ' 万人' }, { name: '%' }],
  })
  expect(statementChart({ element: 'Rank', yAxis: [], series: [{ data: [3, '', null] }] })).toMatchObject({
    xAxis: { type: 'value' },
    yAxis: { type: 'category', data: [] },
    series: [{ data: ['3.00', '', null] }],
  })
})

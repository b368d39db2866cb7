import { expect, test } from 'vitest'
import type { ReportItem } from '@/server'
import { reshape } from './reshape'

const block = (fields: Partial<ReportItem>) => reshape({ id: '1', ...fields })

test('sizes arrive as texts, and "null" says nothing', () => {
  const legend = { top: '20', left: 'center', right: '', bottom: 'null', itemWidth: '8', icon: 'circle' }
  const {
    legend: read,
    grid,
    xAxis,
  } = block({
    legend,
    grid: { top: '8,8', left: '5%' },
    xAxis: { nameTextStyle: { padding: '0,0,0,20' } },
  })
  expect(read).toEqual({ top: 20, left: 'center', itemWidth: 8, icon: 'circle' })
  expect(grid).toEqual({ top: [8, 8], left: '5%' })
  expect(xAxis).toEqual({ nameTextStyle: { padding: [0, 0, 0, 20] } })
})

test('slices of nothing are left out; the shares add up to 100, and a loss has none', () => {
  const slices = (...values: unknown[]) => ({ data: values.map((value) => ({ value })) })
  const { series } = block({
    element: 'Pie',
    series: [{ ...slices(0, '0', '', 30, '10'), center: '50%,55%', radius: '30,60' }, slices(1, -8, 1)],
  })
  expect(series).toEqual([
    {
      center: ['50%', '55%'],
      radius: [30, 60],
      data: [
        { value: 30, percentage: '75.00' },
        { value: '10', percentage: '25.00' },
      ],
    },
    { data: [{ value: 1, percentage: '50.00' }, { value: -8 }, { value: 1, percentage: '50.00' }] },
  ])
})

test.each([
  ['合计#0#', '合计2,000.5万元'],
  ['#1#，#7#', '0人，0'],
])('the title %s reads %j', (text, read) => {
  const { title } = block({
    element: 'Pie',
    title: { text, textStyle: { rich: { a: { padding: '0,4' } } } },
    measure: [{ kwValueFormatter: 'valueFormatterWan' }, { kwValueFormatter: 'valueFormatterPerson' }],
    series: [{ data: [{ value: '1200.5' }, { value: '800' }] }, { data: [] }],
  })
  expect(title).toEqual({ text: read, textStyle: { rich: { a: { padding: [0, 4] } } } })
})

const bar = (data: unknown[], more = {}) => ({ type: 'bar' as const, data, ...more })
const stack = { stack: 'value' }

test.each([
  ['the highest bar', [bar([1234, 3])], 2000],
  ['the highest stack', [bar([60, 40], stack), bar(['50', 0], stack), bar([90], { stack: 'other' })], 200],
  ['its own series only', [bar([87]), bar([5000], { yAxisIndex: 1 })], 90],
  ['nothing', [bar([0, ''])], undefined],
])('the axis of upright bars ends above %s', (_, series, max) => {
  expect(block({ element: 'Pillar', yAxis: [{}, {}], series }).yAxis).toEqual([
    max ? expect.objectContaining({ max }) : {},
    expect.anything(),
  ])
})

test('a bar stays beside its name: gaps keep their places, and with the scale on top all turn round', () => {
  const { series, yAxis } = block({
    element: 'Rank',
    xAxis: { position: 'top' },
    yAxis: { data: ['甲', '乙', '丙'] },
    series: [
      bar([5, 1200, 7], stack),
      bar([1, '0', 2], { ...stack, itemStyle: { borderRadius: 4 } }),
      bar([3, 4, 6]),
    ],
  })
  expect(yAxis).toMatchObject({ data: ['丙', '乙', '甲'], nameTextStyle: { align: 'right' } })
  expect(series?.map(({ data }) => data)).toEqual([
    [7, { value: 1200, itemStyle: { borderRadius: 4 } }, 5],
    [2, null, 1],
    [6, 4, 3],
  ])
})

test("a list's numbers are grouped, and its rows carry the unit", () => {
  const row = { money: '1234.5', note: '', name: '云杉路' }
  const listOf = (measure: ReportItem['measure']) =>
    block({ element: 'Tabulated', measure, analogData: { head: {}, list: [row] } }).analogData?.list[0]
  expect(listOf([{ measureUnit: 'million' }])).toEqual({
    money: '1,234.5',
    note: '',
    name: '云杉路',
    unit: '百万',
  })
  expect(listOf([{ measureUnit: 'self' }])).toMatchObject({ unit: '' })
})

import { expect, test } from 'vitest'
import { formatValue, type ChartValue } from './chartUnitOptions'
import { completeMeasured, completeOption } from './completeOption'
import { plainOption } from './plainOption'

type Writer = (value: unknown) => string
interface Drawn {
  xAxis: { type: string; max?: number }[]
  yAxis: { type: string; min?: (extent: { min: number }) => 0 | null; max?: number }[]
  series: {
    type: string
    data?: unknown[]
    barMaxWidth?: number
    label?: { formatter: Writer }
    tooltip?: { valueFormatter: Writer }
  }[]
  tooltip: { valueFormatter: Writer }
  legend: object
}

test.each<[string, ChartValue, string]>([
  ['valueFormatterWan', 1234.56, '1,234.56万元'],
  ['valueFormatterWan', '', '0万元'],
  ['valueFormatterMoney', { value: 1200, percent: 12.5 }, '1,200元\n(12.5%)'],
  ['valueFormatterPercent', '1200', '1200%'],
  ['valueFormatterOdd', 'A&B', 'A&B'],
])('%s writes %o as %s', (key, value, text) => {
  expect(formatValue(key, value)).toBe(text)
})

test('a template fills in what the page leaves open, axis by axis', () => {
  const option = {
    xAxis: [{ data: ['一号楼施工区', '二区'] }],
    series: [{ type: 'bar', data: [3, -4], kwValueFormatter: 'valueFormatterWan' }, { data: [1] }],
  } as const
  const { xAxis, yAxis, series } = completeOption(
    structuredClone(option) as object,
    'lineBar',
  ) as unknown as Drawn
  expect(xAxis).toMatchObject([{ type: 'category' }])
  expect([yAxis[0]?.min?.({ min: 3 }), yAxis[0]?.min?.({ min: -4 }), yAxis[0]?.max]).toEqual([
    0,
    null,
    undefined,
  ])
  expect(series).toMatchObject([{ type: 'bar', barMaxWidth: 30 }, { type: 'line' }])
  expect(series[0]?.tooltip?.valueFormatter('1.50')).toBe('1.50万元')
})

test('without any value, the axis of the values still has a scale, wherever it stands', () => {
  const lying = { xAxis: { type: 'value' }, yAxis: [{ type: 'category' }], series: [{ data: [null, ''] }] }
  const { xAxis, yAxis } = completeOption(lying, 'lineBar') as unknown as Drawn
  expect([xAxis[0]?.max, yAxis[0]?.max]).toEqual([10, undefined])
})

test('the first measure writes every value: nothing is no 万元, and a slice says its name and share', () => {
  const slices = (kwValueFormatter: 'valueFormatterWan' | 'valueFormatterPerson') => {
    const { tooltip, series } = completeMeasured({
      element: 'Pie',
      measure: [{ kwValueFormatter }],
      series: [{ type: 'pie', label: {}, data: [] }],
    }) as unknown as Drawn
    const slice = { name: '{社}保', value: 1200, data: { percentage: '40.00' } }
    return [tooltip.valueFormatter(0), tooltip.valueFormatter(1200), series[0]?.label?.formatter(slice)]
  }
  expect(slices('valueFormatterWan')).toEqual(['-', '1,200万元', '{A|{社｝保\n40.00%}{B|\n1,200万元}'])
  expect(slices('valueFormatterPerson')).toEqual(['0人', '1200人', '{A|{社｝保}{B|\n1,200人}'])
})

test('without any money a pie has no slices; else only what there is has one', () => {
  const drawn = (...values: unknown[]) =>
    (completeOption({ series: [{ data: values.map((value) => ({ value })) }] }, 'pie') as unknown as Drawn)
      .series[0]?.data
  expect(drawn('0.00', 0, null, -5)).toEqual([])
  expect(drawn('0.00', '3.50', -5)).toEqual([null, '3.50', null].map((value) => ({ value })))
})

test('an option from a server brings no markup into tooltips, and opens web addresses only', () => {
  const hostile = '<img src="x" onerror="steal()">{b}<br>'
  const option = {
    title: { text: '<b>桥</b>\\n二区', link: 'javascript:steal()', sublink: 'https://quenvoro.test/' },
    tooltip: { formatter: hostile },
    series: [{ tooltip: hostile, data: [{ tooltip: [{ formatter: hostile }] }] }],
  }
  const tamed = '<img src="x" alt="图片">{b}<br>'
  expect(plainOption(option)).toEqual({
    title: { text: '<b>桥</b>\n二区', sublink: 'https://quenvoro.test/' },
    tooltip: { formatter: tamed },
    series: [{ tooltip: tamed, data: [{ tooltip: [{ formatter: tamed }] }] }],
  })
})

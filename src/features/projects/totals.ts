// The charts of the totals page. Amounts come in yuan and are shown in 万.
import { CHART_COLORS, withShares } from '@/engines/charts'
import { groupDigits, toWan } from '@/lib'
import type { ChartOption, ChartPart, MeasuredOption, ProjectTotalsData } from '@/server'
import { trendOption } from './trendOption'

type Part<Key extends 'month' | 'depart'> = NonNullable<ProjectTotalsData[Key]>

const WAN: Pick<MeasuredOption, 'measure'> = { measure: [{ kwValueFormatter: 'valueFormatterWan' }] }
const PIE_COLORS = '#f5a65f #e1374e #f26e44 #a588ff #ed5396 #0dd68e #09bcb9 #0695fe #6ddb8b'.split(' ')
const UNIT = '单位(万元)'

const titled = (text?: string) => ({ text, textStyle: { fontWeight: 'bold' } })
const byAxis = { trigger: 'axis', axisPointer: { type: 'shadow' } }

const barsOf = ({ series = [] }: Part<'month' | 'depart'>, own: ChartPart = {}) =>
  series.map(({ name, data = [] }) => ({
    name,
    type: 'bar' as const,
    barGap: 0,
    data: data.map(toWan),
    ...own,
  }))

export const monthChart = (month: Part<'month'>): MeasuredOption => ({
  ...WAN,
  title: titled(month.title),
  tooltip: byAxis,
  legend: { icon: 'rect' },
  color: [CHART_COLORS.blue, CHART_COLORS.green],
  xAxis: { type: 'category', data: month.xAxis },
  yAxis: { type: 'value', name: UNIT },
  series: barsOf(month),
})

export const departChart = (depart: Part<'depart'>): MeasuredOption => ({
  ...WAN,
  title: titled(depart.title),
  tooltip: byAxis,
  legend: { icon: 'roundRect' },
  color: [CHART_COLORS.turquoise, CHART_COLORS.brightBlue],
  // Room for the amount behind the longest bar.
  xAxis: { type: 'value', boundaryGap: [0, '20%'] },
  yAxis: { type: 'category', name: UNIT, data: depart.yAxis },
  series: barsOf(depart, { label: { show: true, position: 'right' } }),
})

/** Shares too small to be read in 万 are left out. */
export function contractPie({ pie: { series = [] } = {} }: ProjectTotalsData): MeasuredOption {
  const slices = withShares(series)
    .map((slice) => ({ ...slice, value: toWan(slice.value) }))
    .filter(({ value }) => Number(value) !== 0)
  return {
    ...WAN,
    element: 'Pie',
    title: titled('合约签约情况'),
    tooltip: { trigger: 'item' },
    color: PIE_COLORS,
    series: [
      {
        type: 'pie',
        roseType: 'area',
        // On a small phone an amount beside a wider ring would break.
        radius: ['34%', '46%'],
        label: {},
        labelLine: {},
        data: slices,
      },
    ],
  }
}

export const outputTrend = ({ line }: ProjectTotalsData) =>
  trendOption(line, { startsAtZero: true, series: { smooth: true } })

export function signTrend(data: ProjectTotalsData): MeasuredOption {
  const { xAxis, series } = outputTrend(data)
  return {
    ...WAN,
    title: titled('月度合同签约趋势表'),
    tooltip: { trigger: 'axis' },
    legend: { type: 'scroll', icon: 'roundRect' },
    color: [CHART_COLORS.turquoise, CHART_COLORS.brightBlue, ...PIE_COLORS.slice(2)],
    xAxis: { type: 'category', axisLabel: { rotate: 30 }, ...xAxis[0] },
    yAxis: { type: 'value', name: UNIT },
    series: series.map((one) => ({ ...one, symbol: 'circle', symbolSize: 5 })),
  }
}

export const outputPie = ({ pie: { series = [] } = {} }: ProjectTotalsData): ChartOption => ({
  series: [
    {
      kwValueFormatter: 'valueFormatterWan',
      data: series.map(({ name, value }) => ({ name, value: toWan(value) })),
    },
  ],
})

/** The total in 万, or 0. */
export const heji = ({ pie: { total } = {} }: ProjectTotalsData) =>
  Number(total) ? groupDigits(toWan(total)) : '0'

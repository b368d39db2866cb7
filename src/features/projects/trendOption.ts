// The charts of the projects' pages are trends that differ in their colours and units only.
import { decimalMath, toWan, type Amount } from '@/lib'
import type { ChartOption, ChartSeries, Trend, ValueFormatterKey } from '@/server'

interface Look {
  title?: string
  unit?: string
  /** The colour of the first series and that of all others, or the colour for each type of series. */
  colors?: readonly [string, string] | ((type?: string) => string)
  kwValueFormatter?: ValueFormatterKey
  /** Changes each value. By default, an amount in yuan becomes one in 万. */
  convert?: (value: Amount) => unknown
  /** The curves rise from zero, at a first point without a name. */
  startsAtZero?: boolean
  series?: ChartSeries
}

export const exactWan = (value: Amount) => decimalMath.div(value, 10_000)
export const asSent = (value: Amount) => value

export function trendOption({ xAxis = [], series = [] }: Trend = {}, look: Look = {}) {
  const { title, unit = '单位(万元)', colors, convert = toWan, startsAtZero, series: own } = look
  const { kwValueFormatter = 'valueFormatterWan' } = look
  const colorOf = (type: string | undefined, index: number) =>
    typeof colors === 'function' ? colors(type) : colors?.[index === 0 ? 0 : 1]
  const begin = (data: readonly Amount[]) => (startsAtZero && data.length > 0 ? [0] : [])
  const hasStart = series.some(({ data = [] }) => begin(data).length > 0)
  return {
    ...(title && { title: { text: title } }),
    xAxis: [{ data: [...(hasStart ? [''] : []), ...xAxis] }],
    yAxis: [{ name: unit }],
    series: series.map(({ name, type, data = [] }, index) => ({
      name,
      type,
      data: [...begin(data), ...data.map(convert)],
      color: colorOf(type, index),
      kwValueFormatter,
      ...own,
    })),
  } satisfies ChartOption
}

import { isNumeric, isObject, toFixedCopy } from '@/lib'
import type { ChartOption, ChartPart, ChartSeries, StatementBlock } from '@/server'

type ChartBlock = Extract<StatementBlock, { series?: unknown }>

/** The labels of an axis name its unit, such as "{value} 万人". */
function nameOf({ axisLabel }: ChartPart): string {
  const formatter = isObject(axisLabel) && typeof axisLabel.formatter === 'string' ? axisLabel.formatter : ''
  return formatter.replace('{value}', '')
}

const withDecimals = (series: ChartSeries): ChartSeries => ({
  ...series,
  data: series.data?.map((point) => (isNumeric(point) ? toFixedCopy(point as string) : point)),
})

export function statementChart({ element, ...chart }: ChartBlock): ChartOption {
  if (element === 'Pie') return chart
  const block = { ...chart, series: chart.series?.map(withDecimals) }
  const [xAxes, yAxes] = [[block.xAxis ?? []].flat(), [block.yAxis ?? []].flat()]
  if (element === 'Pillar')
    return {
      ...block,
      yAxis: yAxes.slice(0, 2).map((axis) => ({ name: nameOf(axis) })),
    }
  if (element !== 'Rank') return block
  return {
    ...block,
    xAxis: { type: 'value', ...xAxes[0] },
    yAxis: { data: [], ...yAxes[0], type: 'category' },
  }
}

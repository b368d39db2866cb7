// From an option, which is plain data, to the one that the chart library draws.
import { addComma, isObject } from '@/lib'
import type { ChartOption, ChartPart, ChartSeries, MeasuredOption, ValueFormatterKey } from '@/server'
import { arrange } from './arrange'
import { axisDefaults, chartDefaults, EMPTY_SCALE, type ChartType } from './chartDefaults'
import { formatValue, isMoneyKey, suffixOf, type ChartValue } from './chartUnitOptions'
import { plainOption } from './plainOption'

/** An option of a page, laid over a template. */
export interface TemplateOption extends ChartOption {
  /** Cuts long names of categories, which may stand on either axis. */
  xAxisFormat?: 'xAxisFormat'
  yAxisFormat?: 'xAxisFormat'
}

/** Records merge. Of anything else, what the option says wins. */
function layOver(template: object, own: object = {}): ChartPart {
  const merged: ChartPart = { ...template }
  for (const [key, value] of Object.entries(own) as [string, unknown][]) {
    const told = merged[key]
    merged[key] = isObject(told) && isObject(value) ? layOver(told, value) : value
  }
  return merged
}

const DIRECTIONS = [
  ['left', 'right'],
  ['top', 'bottom'],
]

/** A title or a legend. One that names its side is not held at the template's as well. */
function place(template: object, own: ChartPart = {}): ChartPart {
  const given = DIRECTIONS.filter((sides) => sides.some((side) => side in own)).flat()
  return layOver(Object.fromEntries(Object.entries(template).filter(([key]) => !given.includes(key))), own)
}

type Axes = ChartOption['xAxis']

/** `labels` is the look of categories, which may stand on either axis. */
function completeAxes(own: Axes = {}, usual: keyof typeof axisDefaults, labels: object, isEmpty: boolean) {
  const axes = [own].flat()
  return (axes.length > 0 ? axes : [{}]).map((axis) => {
    const type = axis.type === 'category' || axis.type === 'value' ? axis.type : usual
    const more = { category: labels, value: isEmpty ? EMPTY_SCALE : {} }[type]
    return layOver({ ...axisDefaults[type], ...more }, axis)
  })
}

function cut(label: string): string {
  const letters = Array.from(label)
  return letters.length > 4 ? `${letters.slice(0, 4).join('')}...` : label
}

const cutLabels = (format?: string) => (format ? { axisLabel: { formatter: cut } } : {})

const writer = (key?: ValueFormatterKey) => key && ((value: ChartValue) => formatValue(key, value))

interface Box {
  width: number
  height: number
}

/** A value that is longer than the bar it stands in would be cut off, or be white on white. */
const keepWithin = ({ rect: bar, labelRect: label }: { rect: Box; labelRect: Box }) => ({
  hideOverlap: true,
  ...((label.width + 6 > bar.width || label.height > bar.height + 2) && { fontSize: 0 }),
})

const standsWithin = ({ type, label }: ChartSeries) =>
  type === 'bar' && label !== undefined && (label.position ?? 'inside').startsWith('inside')

interface Point {
  value: ChartValue
}

interface Slice {
  name?: string
  value: string | number
  data?: { percentage?: string }
}

/** Puts formatters in the place of the keys that name them. */
function writeValues({ kwValueFormatter, kwLabelValueFormatter: labelKey, ...series }: ChartSeries) {
  return layOver(series, {
    ...(standsWithin(series) && { labelLayout: keepWithin }),
    ...(kwValueFormatter && { tooltip: { valueFormatter: writer(kwValueFormatter) } }),
    ...(labelKey && {
      label: { overflow: 'none', formatter: ({ value }: Point) => formatValue(labelKey, value) },
    }),
  })
}

const hasValue = ({ data = [] }: ChartSeries) => data.some((point) => point != null && point !== '')

export function completeTemplate(option: TemplateOption, type: ChartType, hasButton = false): ChartPart {
  const {
    xAxisFormat,
    yAxisFormat,
    series = [],
    xAxis,
    yAxis,
    title,
    legend,
    grid,
    ...own
  } = plainOption(option)
  const template = chartDefaults[type]
  const places = arrange(option, hasButton)
  const isEmpty = !series.some(hasValue)
  // Above its axis, the name would reach into the legend on a small phone. So it stands at the chart's edge.
  const [{ name: unit, ...firstAxis } = {}, ...otherAxes] = [yAxis ?? {}].flat()
  return {
    ...layOver({ color: template.color, tooltip: template.tooltip }, own),
    title: [place(places.title, title), { ...places.unit, subtext: unit }],
    legend: place(type === 'pie' ? template.legend : layOver(template.legend, places.legend), legend),
    ...('xAxis' in template && {
      grid: layOver(places.grid, grid),
      xAxis: completeAxes(xAxis, 'category', layOver(template.xAxis, cutLabels(xAxisFormat)), isEmpty),
      yAxis: completeAxes([firstAxis, ...otherAxes], 'value', cutLabels(yAxisFormat), isEmpty),
    }),
    series: series.map((one) => layOver(template.series, writeValues(one))),
  }
}

/** Two lines beside a slice: its name, with its share where the values are money, and its value. */
function sliceLabel(key: ValueFormatterKey) {
  return ({ name, value, data }: Slice) => {
    const share = isMoneyKey(key) && data?.percentage ? `：${data.percentage}%` : ''
    // A brace would end the style. A line break on its own, between the two, would be lost.
    return `{A|${name?.replaceAll('}', '｝') ?? ''}${share}}{B|\n${addComma(value)}${suffixOf(key)}}`
  }
}

const SLICE = { rich: { A: { fontSize: 12 }, B: { fontSize: 14 } } }

function measureSeries(series: ChartSeries, key: ValueFormatterKey, isPie: boolean): ChartSeries {
  if (!series.label) return series
  if (!isPie) return layOver(series, { label: { formatter: ({ value }: Slice) => String(addComma(value)) } })
  return layOver(series, {
    label: { ...SLICE, formatter: sliceLabel(key) },
    labelLine: { length: 8, length2: 5 },
  })
}

/** An axis' name may stand above the plot, where no scale is, but is not cut off at the chart's sides. */
function holdNames(grid: ChartPart, xAxis: Axes = {}): ChartPart {
  if ([xAxis].flat().some(({ position }) => position === 'top')) return grid
  return { ...grid, outerBoundsMode: 'auto', outerBounds: { ...grid, top: 0 }, outerBoundsContain: 'all' }
}

/** Only what the option brings itself is shown, so there may be no legend. */
export function completeMeasured(option: MeasuredOption, selected: Record<string, boolean> = {}): ChartPart {
  const { measure, element, series = [], title, grid, tooltip, ...own } = plainOption(option)
  const legend = {
    ...own.legend,
    selected,
    show: own.legend && !own.customLegend && own.legend.show !== false,
  }
  const places = arrange({ ...option, legend })
  const key = measure?.[0]?.kwValueFormatter
  const write = (value: ChartValue) =>
    key === 'valueFormatterWan' && !Number(value) ? '-' : formatValue(key, value)
  return {
    ...own,
    title: place(places.title, title),
    legend: place(places.legend, legend),
    grid: holdNames(layOver(places.grid, grid), own.xAxis),
    tooltip: { ...tooltip, ...(key && { valueFormatter: write }) },
    series: series.map((one) => writeValues(key ? measureSeries(one, key, element === 'Pie') : one)),
  }
}

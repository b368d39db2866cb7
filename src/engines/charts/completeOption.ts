// From an option, which is plain data, to the one that the chart library draws.
import { addComma, isObject } from '@/lib'
import type { ChartOption, ChartPart, ChartSeries, MeasuredOption, ValueFormatterKey } from '@/server'
import { arrange } from './arrange'
import { axisDefaults, chartDefaults, EMPTY_SCALE, type ChartType } from './chartDefaults'
import { formatValue, isMoneyKey, suffixOf, type ChartValue } from './chartUnitOptions'
import { plainOption } from './plainOption'

/** Merges objects. Of any other value, `own` wins. */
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

/** Places a title or a legend. Where the option names a side, the template's sides in that direction do not count. */
function place(template: object, own: ChartPart = {}): ChartPart {
  const given = DIRECTIONS.filter((sides) => sides.some((side) => side in own)).flat()
  return layOver(Object.fromEntries(Object.entries(template).filter(([key]) => !given.includes(key))), own)
}

type Axes = ChartOption['xAxis']

/** Categories may stand on either axis. */
function completeAxes(own: Axes = {}, usual: keyof typeof axisDefaults, isEmpty: boolean) {
  const axes = [own].flat()
  return (axes.length > 0 ? axes : [{}]).map((axis) => {
    const type = axis.type === 'category' || axis.type === 'value' ? axis.type : usual
    return layOver({ ...axisDefaults[type], ...(type === 'value' && isEmpty && EMPTY_SCALE) }, axis)
  })
}

type Box = Record<'width' | 'height', number>

/** Hides a value that does not fit into its bar. It would be cut off, or be white on white. */
const keepWithin = ({ rect: bar, labelRect: label }: Record<'rect' | 'labelRect', Box>) => ({
  hideOverlap: true,
  ...((label.width + 6 > bar.width || label.height > bar.height + 2) && { fontSize: 0 }),
})

const standsWithin = ({ type, label }: ChartSeries) =>
  type === 'bar' && label !== undefined && (label.position ?? 'inside').startsWith('inside')

const hasPart = (slice: unknown) => Number(isObject(slice) ? slice.value : slice) > 0

/** A slice of 0 would still get a label, so it loses its value. If no slice is left, the library draws a grey disc. */
function slicesOf({ data = [] }: ChartSeries): unknown[] {
  if (!data.some(hasPart)) return []
  return data.map((slice) => (hasPart(slice) ? slice : { ...(isObject(slice) && slice), value: null }))
}

/** Puts formatters in the place of the keys that name them. */
function completeSeries(own: ChartSeries, template: object = {}) {
  const merged: ChartSeries = layOver(template, own)
  const { kwValueFormatter: valueKey, kwLabelValueFormatter: labelKey, ...series } = merged
  return layOver(series, {
    ...(series.type === 'pie' && { data: slicesOf(series) }),
    ...(standsWithin(series) && { labelLayout: keepWithin }),
    ...(valueKey && { tooltip: { valueFormatter: (value: ChartValue) => formatValue(valueKey, value) } }),
    ...(labelKey && {
      label: {
        overflow: 'none',
        formatter: ({ value }: { value: ChartValue }) => formatValue(labelKey, value),
      },
    }),
  })
}

const hasValue = ({ data = [] }: ChartSeries) => data.some((point) => point != null && point !== '')

/** For an option of a page: lays it over the template of the chart's type. */
export function completeOption(option: ChartOption, type: ChartType, hasButton = false): ChartPart {
  const plain = plainOption(option)
  const { series = [], xAxis, yAxis, title, legend, grid, ...own } = plain
  const template = chartDefaults[type]
  const places = arrange(plain, hasButton)
  const isEmpty = !series.some(hasValue)
  // Above the first axis, its name would reach into the legend on a small phone. So the name stands at the chart's edge.
  const [{ name: unit, ...firstAxis } = {}, ...otherAxes] = [yAxis ?? {}].flat()
  return {
    ...layOver({ color: template.color, tooltip: template.tooltip }, own),
    title: [place(places.title, title), { ...places.unit, subtext: unit }],
    legend: place(type === 'pie' ? template.legend : layOver(template.legend, places.legend), legend),
    ...(type === 'lineBar' && {
      grid: layOver(places.grid, grid),
      xAxis: completeAxes(xAxis, 'category', isEmpty),
      yAxis: completeAxes([firstAxis, ...otherAxes], 'value', isEmpty),
    }),
    series: series.map((one) => completeSeries(one, template.series)),
  }
}

interface Slice {
  name?: string
  value: string | number
  data?: { percentage?: string }
}

/** The lines beside a slice: its name, its share where the values are money, and its value. */
function sliceLabel(key: ValueFormatterKey) {
  return ({ name, value, data }: Slice) => {
    const share = isMoneyKey(key) && data?.percentage ? `\n${data.percentage}%` : ''
    // A brace in the name would end the style `A`. A line break between the two styles would be lost, so `B` begins with it.
    return `{A|${name?.replaceAll('}', '｝') ?? ''}${share}}{B|\n${addComma(value)}${suffixOf(key)}}`
  }
}

const SLICE = { rich: { A: { fontSize: 12, lineHeight: 14 }, B: { fontSize: 14, lineHeight: 17 } } }

function writeLabels(series: ChartSeries, key: ValueFormatterKey, isPie: boolean): ChartSeries {
  if (!series.label) return series
  if (!isPie) return layOver(series, { label: { formatter: ({ value }: Slice) => String(addComma(value)) } })
  return layOver(series, {
    label: { ...SLICE, formatter: sliceLabel(key) },
    labelLine: { length: 8, length2: 5 },
  })
}

/** Keeps the names of axes from being cut off at the chart's sides. Above the plot, they may stand unless a scale does. */
function keepAxisNames(grid: ChartPart, xAxis: Axes = {}): ChartPart {
  if ([xAxis].flat().some(({ position }) => position === 'top')) return grid
  return { ...grid, outerBoundsMode: 'auto', outerBounds: { ...grid, top: 0 }, outerBoundsContain: 'all' }
}

/** For an option that says everything: adds no template, and no legend where it has none. */
export function completeMeasured(option: MeasuredOption, selected: Record<string, boolean> = {}): ChartPart {
  const plain = plainOption(option)
  const { measure, element, series = [], title, grid, tooltip, ...own } = plain
  const legend = {
    ...own.legend,
    selected,
    show: own.legend && !own.customLegend && own.legend.show !== false,
  }
  const places = arrange({ ...plain, legend })
  const key = measure?.[0]?.kwValueFormatter
  const write = (value: ChartValue) =>
    key === 'valueFormatterWan' && !Number(value) ? '-' : formatValue(key, value)
  return {
    ...own,
    title: place(places.title, title),
    legend: place(places.legend, legend),
    grid: keepAxisNames(layOver(places.grid, grid), own.xAxis),
    tooltip: { ...tooltip, ...(key && { valueFormatter: write }) },
    series: series.map((one) => completeSeries(key ? writeLabels(one, key, element === 'Pie') : one)),
  }
}

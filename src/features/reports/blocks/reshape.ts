// From a block as the server writes it, with many numbers as texts, to the option that is drawn.
import { measureUnitOption, suffixOf, withShares } from '@/engines/charts'
import { addComma, decimalMath, deepCloneByJSON, intCeil, isNumeric, isObject, toFixedCopy } from '@/lib'
import type { ChartPart, ChartSeries, Measure, ReportItem, ReportRow } from '@/server'

const SIZES = ['top', 'left', 'right', 'bottom', 'center', 'itemWidth', 'itemHeight']

/** "50%,55%" is a list of two, and "20" a number. */
function readSize(value: unknown): unknown {
  if (typeof value !== 'string') return value
  const sizes = value.split(',').map((size) => (size.includes('%') ? size : Number(size)))
  return sizes.length > 1 ? sizes : sizes[0]
}

/** Reads the sizes, and drops empty values. */
function readSizes(part: ChartPart = {}): ChartPart {
  const said = Object.entries(part).filter(([, value]) => value !== 'null' && value !== '')
  return Object.fromEntries(
    said.map(([key, value]) => [
      key,
      SIZES.includes(key) && !SIZES.includes(String(value)) ? readSize(value) : value,
    ]),
  )
}

/** Gives the object under `key`. If there is none, an empty one is added first. */
function within(part: ChartPart, key: string): ChartPart {
  const own = part[key]
  if (isObject(own)) return own
  const made = {}
  part[key] = made
  return made
}

function readPadding(part: ChartPart | undefined): void {
  if (part && 'padding' in part) part.padding = readSize(part.padding)
}

const pointsOf = ({ data = [] }: ChartSeries = {}) => data
const valueOf = (point: unknown) => (isObject(point) ? point.value : point)
const numberOf = (point: unknown) => Number(valueOf(point)) || 0

/** "#0#" stands for the total of the first series. */
function readTitle(title: ChartPart, key: 'text' | 'subtext', { series = [], measure }: ReportItem): void {
  const text = title[key]
  if (typeof text !== 'string') return
  title[key] = text.replace(/#(.*?)#/g, (_, index: string) => {
    const unit = suffixOf(measure?.[Number(index)]?.kwValueFormatter)
    const total = decimalMath.sum(pointsOf(series[Number(index)]).map(numberOf))
    return `${addComma(total)}${unit}`
  })
  const { rich } = within(title, `${key}Style`)
  if (!isObject(rich)) return
  for (const style of ['a', 'b']) if (isObject(rich[style])) readPadding(rich[style])
}

function reshapePie(block: ReportItem): void {
  const { series = [], title, customMixChartData } = block
  if (title) {
    readTitle(title, 'text', block)
    readTitle(title, 'subtext', block)
  }
  block.series = series.map((one) => ({
    ...one,
    ...(one.center != null && { center: readSize(one.center) }),
    ...(one.radius != null && { radius: readSize(one.radius) }),
    data: withShares(pointsOf(one).filter(isObject).filter(numberOf)),
  }))
  block.customMixChartData = customMixChartData?.map((row) => ({
    ...row,
    value: isNumeric(row.value) ? toFixedCopy(row.value) : row.value,
  }))
}

/** Where the second bar of a stack is missing, the first one has its round end. */
function roundEnds(first: ChartSeries, second: ChartSeries): void {
  const { borderRadius } = within(second, 'itemStyle')
  first.data = pointsOf(first).map((point, index) => {
    if (!numberOf(point) || numberOf(pointsOf(second)[index])) return point
    return { ...(isObject(point) ? point : { value: point }), itemStyle: { borderRadius } }
  })
}

/** The height of the highest bar or stack. In all series, the values of one category have the same index. */
function highestOf(series: ChartSeries[]): number {
  const stacks = new Map<unknown, number[]>()
  series.forEach((one, place) => {
    const sums = stacks.get(one.stack || place) ?? []
    pointsOf(one).forEach((point, index) => (sums[index] = (sums[index] ?? 0) + Math.max(numberOf(point), 0)))
    stacks.set(one.stack || place, sums)
  })
  return Math.max(0, ...[...stacks.values()].flat())
}

const asList = (axes: ReportItem['xAxis'] = []) => [axes].flat()

function reshapeBars(block: ReportItem): void {
  const { element, series = [], legend } = block
  const [first, second] = series
  const [xAxes, yAxes] = [asList(block.xAxis), asList(block.yAxis)]

  if (series.some((one) => pointsOf(one).some((point) => numberOf(point) > 999)))
    for (const axis of yAxes) within(axis, 'nameTextStyle').align = 'right'
  if (first?.stack === 'value' && second?.stack === 'value') {
    if (element === 'Rank') roundEnds(first, second)
    // A missing value keeps its place, or the later bars would move to other names.
    for (const one of series) one.data = pointsOf(one).map((point) => (numberOf(point) ? point : null))
  }
  if (element === 'Pillar') {
    const highest = highestOf(series.filter(({ yAxisIndex }) => !Number(yAxisIndex)))
    if (yAxes[0] && highest) yAxes[0].max = intCeil(highest)
    if (legend?.show === false) for (const one of series) delete one.name
  }
  if (xAxes[0]?.position === 'top') {
    for (const one of series) one.data = [...pointsOf(one)].reverse()
    for (const axis of yAxes) if (Array.isArray(axis.data)) axis.data.reverse()
  }
}

/** The unit for the rows of a list. "自身" means that there is none. */
function unitOf({ measureMonad, measureUnit }: Measure = {}): string {
  if (measureMonad) return measureMonad
  return measureUnitOption.find(({ id }) => id === measureUnit && id !== 'self')?.name ?? ''
}

function reshapeRow(row: ReportRow, unit: string): ReportRow {
  const fields = Object.entries({ ...row, unit })
  return Object.fromEntries(
    fields.map(([key, value]) => [
      key,
      typeof value !== 'object' && isNumeric(value) ? addComma(value) : value,
    ]),
  )
}

export function reshape(item: ReportItem): ReportItem {
  const block = deepCloneByJSON(item)
  if (block.legend) block.legend = readSizes(block.legend)
  if (block.grid) block.grid = readSizes(block.grid)
  for (const axis of [...asList(block.xAxis), ...asList(block.yAxis)])
    if (isObject(axis.nameTextStyle)) readPadding(axis.nameTextStyle)

  const { element, analogData, measure } = block
  if (element === 'Pie' || element === 'MixChart') reshapePie(block)
  if (element === 'Pillar' || element === 'Rank') reshapeBars(block)
  if (element === 'Tabulated' && analogData) {
    // An empty list may come as a text.
    const rows = Array.isArray(analogData.list) ? analogData.list : []
    analogData.list = rows.map((row) => reshapeRow(row, unitOf(measure?.[0])))
  }
  return block
}

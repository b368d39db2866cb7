import { isObject, textOf, widthInLetters } from '@/lib'
import type { ChartOption, ChartPart } from '@/server'

/** In letters: the height of a line, and how much of the axis a name needs that stands aslant. */
const [LINE, ASLANT] = [1.2, 1.45]
/** A name that is broken into shorter lines than this cannot be read. */
const LEAST_LETTERS = 3
/** How much of the chart's height, or of its width, the names may take. */
const SHARE = 1 / 4
/** In letters too: what a scale beside the plot takes, and what one below it needs for each value. */
const [SCALE, VALUE] = [3, 5.5]
const MOST_VALUES = 5
/** Between two names, in px. */
const GAP = 4
/** In px: a button in each corner beside the title, and what a name in the legend needs besides its letters. */
const [CORNERS, SIGN] = [88, 32]
/** How much of the chart's width the legend has, and how many letters of a name stay in any case. */
const [LEGEND, LEAST_OF_SERIES] = [0.68, 6]

interface ChartSize {
  width: number
  height: number
  /** How wide a letter is, as the rest in px. */
  letter: number
}

const nameOf = (entry: unknown) => textOf(isObject(entry) ? entry.value : entry)

/** What is not broken over lines. */
const wordsOf = (name: string) => name.match(/[!-ÿ]+/g) ?? []
const longest = (texts: string[]) => Math.max(0, ...texts.map((text) => widthInLetters(text)))

const cutAfter = (count: number) => (name: string) => {
  const letters = Array.from(name)
  return letters.length > count ? `${letters.slice(0, count - 1).join('')}…` : name
}

/** Below upright bars: each name on one line, else over several, else aslant. */
function layNames(names: string[], { width, height, letter }: ChartSize): ChartPart {
  const room = width / names.length
  if (longest(names) * letter <= room) return { interval: 0, width: room }
  const letters = Math.floor((room - GAP) / letter)
  if (letters < LEAST_LETTERS || longest(names.flatMap(wordsOf)) > letters)
    return {
      ...(room >= ASLANT * letter && { interval: 0 }),
      rotate: 45,
      width: height * SHARE * Math.SQRT2,
      overflow: 'truncate',
    }
  const lineHeight = LINE * letter
  const lines = Math.floor((height * SHARE) / lineHeight)
  return {
    interval: 0,
    width: room - GAP,
    overflow: 'break',
    lineHeight,
    formatter: cutAfter(letters * lines),
  }
}

/** A title stays between the corners, and the names of the series on one line while that leaves something to read. */
function fitHead({ title, legend, series = [] }: ChartOption, { width, letter }: ChartSize): ChartPart {
  const [first, ...others]: ChartPart[] = [title ?? []].flat()
  const names = series.map(({ name }) => textOf(name)).filter(Boolean)
  const lines = legend?.orient === 'vertical' ? names.map((name) => [name]) : [names]
  const room = width * LEGEND
  const isTooLong = lines.some((line) => widthInLetters(line.join('')) * letter + SIGN * line.length > room)
  const letters = Math.max(Math.floor((room / (lines[0]?.length ?? 1) - SIGN) / letter), LEAST_OF_SERIES)
  const textStyle = { ...(first?.textStyle as object), width: width - CORNERS, overflow: 'truncate' }
  return {
    ...(first && { title: [{ ...first, textStyle }, ...others] }),
    ...(legend && isTooLong && { legend: { formatter: cutAfter(letters), ...legend } }),
  }
}

type Axes = ChartOption['xAxis']

const hasNames = ({ type, data }: ChartPart): boolean => type === 'category' && Array.isArray(data)

/** What the option itself says of its labels wins. An axis' own name would push the plot away if it were longer. */
function fitAxes(
  axes: Axes = [],
  maxWidth: number,
  layOut: (names: string[]) => ChartPart,
  scale = {},
): ChartPart[] {
  return [axes].flat().map((plain) => {
    const axis: ChartPart = { nameTruncate: { maxWidth }, ...plain }
    if (!hasNames(axis)) return { ...scale, ...axis }
    const names = (axis.data as unknown[]).map(nameOf)
    const own = isObject(axis.axisLabel) ? axis.axisLabel : {}
    const isLaidOut = own.rotate != null || own.interval != null
    return { ...axis, data: names, axisLabel: isLaidOut ? own : { ...layOut(names), ...own } }
  })
}

/** How many bars lie below each other. */
export function countLyingBars({ yAxis = [], series = [] }: ChartOption): number {
  const [names] = [yAxis].flat().filter(hasNames)
  const stacks = new Set(series.map(({ stack }, index) => stack ?? index))
  return names ? (names.data as unknown[]).length * stacks.size : 0
}

/** As many names of bars as there is room for, and as much of each. */
export function fitNames(option: ChartOption, size: ChartSize): ChartPart {
  const { width, letter } = size
  const besides = width * SHARE
  const plot = width * 0.93 - SCALE * letter * [option.yAxis ?? []].flat().length
  const scale = { splitNumber: Math.min(Math.floor((width - besides) / (VALUE * letter)), MOST_VALUES) }
  return {
    ...option,
    ...fitHead(option, size),
    xAxis: fitAxes(option.xAxis, besides, (names) => layNames(names, { ...size, width: plot }), scale),
    yAxis: fitAxes(option.yAxis, besides, () => ({ width: besides, overflow: 'truncate' })),
  }
}

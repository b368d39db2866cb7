import { isObject, textOf, widthInLetters } from '@/lib'
import type { ChartOption, ChartPart } from '@/server'

/** How much of the chart's width the names or values beside the plot may take. */
const SHARE = 1 / 4
/** A name is broken over so many lines at most. */
const MOST_LINES = 6
/** In shorter lines than this a name is hard to read. */
const LEAST_LETTERS = 2
/** In px: a button in each corner beside the title. */
const CORNERS = 88
/** In px: what a name in the legend needs besides its letters. */
const SIGN = 32
/** How much of the chart's width the legend has. */
const LEGEND = 0.68
/** How many letters of a name in the legend stay in any case. */
const LEAST_OF_SERIES = 6

interface ChartSize {
  width: number
  /** How wide a letter is, in px too. */
  letter: number
}

const nameOf = (entry: unknown) => textOf(isObject(entry) ? entry.value : entry)

const cutAfter = (count: number) => (name: string) => {
  const letters = Array.from(name)
  return letters.length > count ? `${letters.slice(0, count - 1).join('')}…` : name
}

/** Cuts the title, and the names in the legend if they do not fit on one line. `LEAST_OF_SERIES` letters always stay. */
function fitHead({ title, legend, series = [] }: ChartOption, { width, letter }: ChartSize): ChartPart {
  const [first, ...others]: ChartPart[] = [title ?? []].flat()
  const names = series.map(({ name }) => textOf(name)).filter(Boolean)
  const room = width * LEGEND - SIGN * names.length
  const isTooLong = widthInLetters(names.join('')) * letter > room
  const letters = Math.max(Math.floor(room / names.length / letter), LEAST_OF_SERIES)
  const textStyle = { ...(first?.textStyle as object), width: width - CORNERS, overflow: 'truncate' }
  return {
    ...(first && { title: [{ ...first, textStyle }, ...others] }),
    ...(legend && isTooLong && { legend: { formatter: cutAfter(letters), ...legend } }),
  }
}

const listOf = (axes: ChartOption['xAxis'] = []): ChartPart[] => [axes].flat()
const hasNames = ({ type, data }: ChartPart): boolean => type === 'category' && Array.isArray(data)

/** What the option itself says of an axis and its labels wins. */
function fitAxis(plain: ChartPart, usual: ChartPart, layOut: (names: string[]) => ChartPart): ChartPart {
  const axis: ChartPart = { ...usual, ...plain }
  if (!hasNames(axis)) return axis
  const names = (axis.data as unknown[]).map(nameOf)
  const own = (axis.axisLabel ?? {}) as ChartPart
  return { ...axis, data: names, axisLabel: own.rotate == null ? { ...layOut(names), ...own } : own }
}

/** How many bars lie below each other. */
export function countLyingBars({ yAxis, series = [] }: ChartOption): number {
  const [names] = listOf(yAxis).filter(hasNames)
  const stacks = new Set(series.map(({ stack }, index) => stack ?? index))
  return names ? (names.data as unknown[]).length * stacks.size : 0
}

/** Breaks, turns or cuts the names along the axes, so that they fit into the chart. */
export function fitNames(option: ChartOption, size: ChartSize): ChartPart {
  const { width, letter } = size
  const besides = width * SHARE
  const plot = width - besides * listOf(option.yAxis).length
  // A longer name of the axis itself would push the plot away.
  const usual = { nameTruncate: { maxWidth: besides } }

  /** Breaks names over several lines. If that would tear a number or a word, such as "12月", all names stand aslant. */
  function layBelow(names: string[]): ChartPart {
    const words = names.flatMap((name) => name.match(/[!-ÿ]+.?/g) ?? [])
    const needed = Math.max(LEAST_LETTERS, ...words.map((word) => widthInLetters(word)))
    const room = plot / names.length
    // Left to itself, the library shows every other month at 320 px, though all have room.
    if (needed * letter > room) return { rotate: 45, ...(room > Math.SQRT2 * letter && { interval: 0 }) }
    const formatter = cutAfter(Math.floor(room / letter) * MOST_LINES)
    return { interval: 0, width: room, overflow: 'break', lineHeight: letter + 2, formatter }
  }

  return {
    ...option,
    ...fitHead(option, size),
    // Values below a plot are wide, so there are few.
    xAxis: listOf(option.xAxis).map((axis) => fitAxis(axis, { ...usual, splitNumber: 3 }, layBelow)),
    yAxis: listOf(option.yAxis).map((axis) => fitAxis(axis, usual, () => ({ width: besides }))),
  }
}

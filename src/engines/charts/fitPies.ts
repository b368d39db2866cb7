import { isObject, widthInLetters } from '@/lib'
import type { ChartPart, ChartSeries } from '@/server'

/** The line from a slice to its label, in px. */
const LABEL_LINE = 15
/** For the amounts, in px. The smaller size is taken if the pie would have to shrink otherwise. */
const FONT_SIZES = [14, 12]

interface PieLabel {
  show?: boolean
  position?: string
  rich?: { B?: object }
  formatter?: (point: object) => string
}

const toPixels = (size: unknown, whole: number) =>
  typeof size === 'string' && size.endsWith('%') ? (parseFloat(size) / 100) * whole : Number(size)

/** The last line of a label is its amount. */
const widthOfAmount = (label: string) => widthInLetters(label.replace(/^.*\n/s, ''))

/** One or two amounts stand above and below the pie, where there is more room than at its sides. */
function turnUpright(values: number[]): number {
  const [first = 1, second = 0] = values
  return 85 + (first / (first + second)) * 180
}

function fit(series: ChartSeries, width: number, height: number): ChartSeries {
  const { position = 'outside', show = true, formatter, rich } = (series.label ?? {}) as PieLabel
  if (series.type !== 'pie' || !show || !position.startsWith('out') || !formatter) return series
  const points = (series.data ?? []).filter(isObject).filter(({ value }) => value !== null)
  const amount = Math.max(0, ...points.map((point) => widthOfAmount(formatter({ ...point, data: point }))))
  const x = toPixels([series.center ?? '50%'].flat()[0], width)
  const side = Math.min(x, width - x) - LABEL_LINE
  const radii = Array.isArray(series.radius) ? series.radius : [0, series.radius ?? '50%']
  const [inner = 0, outer = 0] = radii.map((radius) => toPixels(radius, Math.min(width, height) / 2))

  const isUpright = !rich && points.length <= 2
  const taken = isUpright ? 0 : outer
  const fontSize = FONT_SIZES.find((size) => side - amount * size >= taken) ?? FONT_SIZES.at(-1) ?? 0
  const scale = isUpright ? 1 : Math.min(Math.max((side - amount * fontSize) / outer, 0.2), 1)
  return {
    ...series,
    ...(isUpright && { startAngle: turnUpright(points.map(({ value }) => Number(value))) }),
    radius: [inner * scale, outer * scale],
    label: {
      ...(series.label as PieLabel),
      fontSize,
      ...(rich && { rich: { ...rich, B: { ...rich.B, fontSize } } }),
      // In columns at the chart's sides, labels of several lines do not lie on the slices.
      ...(!isUpright && { alignTo: 'edge', edgeDistance: 4, minMargin: 8 }),
      // Left to itself, the library may wrap the longest line once more.
      width: side - taken * scale,
    },
  }
}

/** On a narrow phone, a pie shrinks so that each amount beside it stays on one line. */
export function fitPies(option: ChartPart, width: number, height: number): ChartPart {
  const series = (option.series ?? []) as ChartSeries[]
  return { ...option, series: series.map((one) => fit(one, width, height)) }
}

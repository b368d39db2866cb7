import { isObject } from '@/lib'
import type { ChartPart, ChartSeries } from '@/server'

/** The line from a slice to its label, in px. */
const LABEL_LINE = 20
/** Of the amounts, in px. The smaller one is for where a pie would have to give way. */
const FONT_SIZES = [14, 12]

interface PieLabel {
  show?: boolean
  position?: string
  rich?: { B?: object }
  formatter?: (point: object) => string
}

const toPixels = (size: unknown, whole: number) =>
  typeof size === 'string' && size.endsWith('%') ? (parseFloat(size) / 100) * whole : Number(size)

/** The last line of a label is its amount. In letters as high as they are wide. */
function widthOfAmount(label: string): number {
  const letters = Array.from(label.replace(/^.*\n/s, ''))
  return letters.reduce((width, letter) => width + (letter > 'ÿ' ? 1 : 0.65), 0)
}

function fit(series: ChartSeries, width: number, height: number): ChartSeries {
  const { position = 'outside', show = true, formatter, rich } = (series.label ?? {}) as PieLabel
  if (series.type !== 'pie' || !show || !position.startsWith('out') || !formatter) return series
  const points = (series.data ?? []).filter(isObject)
  const amount = Math.max(0, ...points.map((point) => widthOfAmount(formatter({ ...point, data: point }))))
  const x = toPixels([series.center ?? '50%'].flat()[0], width)
  const side = Math.min(x, width - x) - LABEL_LINE
  const radii = Array.isArray(series.radius) ? series.radius : [0, series.radius ?? '50%']
  const [inner = 0, outer = 0] = radii.map((radius) => toPixels(radius, Math.min(width, height) / 2))
  const fontSize = FONT_SIZES.find((size) => side - amount * size >= outer) ?? FONT_SIZES.at(-1) ?? 0
  const scale = Math.min(Math.max((side - amount * fontSize) / outer, 0.2), 1)
  return {
    ...series,
    radius: [inner * scale, outer * scale],
    // Left to itself, the library may wrap the longest line once more.
    label: {
      ...(series.label as PieLabel),
      fontSize,
      ...(rich && { rich: { ...rich, B: { ...rich.B, fontSize } } }),
      width: side - outer * scale,
    },
  }
}

/** On a narrow phone a pie gives way, so that the amounts beside it stay on one line. */
export function fitPies(option: ChartPart, width: number, height: number): ChartPart {
  const series = (option.series ?? []) as ChartSeries[]
  return { ...option, series: series.map((one) => fit(one, width, height)) }
}

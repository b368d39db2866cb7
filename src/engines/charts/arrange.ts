import type { ChartOption, ChartPart } from '@/server'

const ROW = 24
/** The height of each further line of a title. */
const LINE = 18
const MARGIN = 8
/** The room beside the legend for the button that enlarges the chart. */
const CORNER = 44
const LONGEST_LEGEND = 3

function heightOf({ text, subtext, show }: ChartPart = {}): number {
  const lines = show === false ? [] : [text, subtext].filter(Boolean).join('\n').split('\n')
  return lines.filter(Boolean).length && ROW + (lines.length - 1) * LINE
}

/**
 * Where title, legend and plot stand, in px: below each other, so that none covers another on a small phone. The name of the
 * first axis stands beside the legend. If a second axis has a name too, both names stand below the legend.
 */
export function arrange(
  option: ChartOption,
  hasButton = false,
): Record<'title' | 'unit' | 'legend' | 'grid', ChartPart> {
  const { title, legend, yAxis, series = [] } = option
  const top = MARGIN + heightOf(title)
  const names = legend?.show === false ? 0 : series.filter(({ name }) => name).length
  const height = ROW * Math.min(names, legend?.orient === 'vertical' ? LONGEST_LEGEND : 1)
  const axisNames = ROW * [yAxis].flat().filter((axis) => axis?.name).length
  const above = top + (axisNames > ROW ? height + ROW : Math.max(height, axisNames))
  return {
    title: { left: 'center', top: MARGIN - 2 },
    unit: { left: MARGIN, top: above - ROW + 5, padding: 0, itemGap: 0 },
    legend: { top, height, right: hasButton ? CORNER : MARGIN, width: hasButton ? '58%' : '68%' },
    grid: {
      left: '3%',
      right: '4%',
      top: above + MARGIN,
      bottom: '3%',
      outerBoundsMode: 'same',
      outerBoundsContain: 'axisLabel',
    },
  }
}

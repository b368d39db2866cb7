// What the servers send to be drawn: charts, reports, and the reports that one may subscribe to.

/** Says how values are written, since an option is data and holds no functions. */
export type ValueFormatterKey =
  | 'valueFormatterWan'
  | 'valueFormatterPercent'
  | 'valueFormatterMoney'
  | 'valueFormatterNum'
  | 'valueFormatterPerson'
  | 'valueFormatterCompanies'

/** The first one speaks for the whole chart, each for the series at its place. */
export interface Measure {
  kwValueFormatter?: ValueFormatterKey
  measureUnit?: string
  /** A unit written out; it wins over `measureUnit`. */
  measureMonad?: string
  /** The legend lists this series. */
  measureShow?: boolean
}

/** Part of a chart's option, in the chart library's own keys. */
export type ChartPart = Record<string, unknown>

export interface ChartSeries extends ChartPart {
  name?: string
  type?: 'line' | 'bar' | 'pie'
  data?: unknown[]
  kwValueFormatter?: ValueFormatterKey
  /** Writes the labels beside the points. */
  kwLabelValueFormatter?: ValueFormatterKey
}

export interface ChartOption {
  title?: ChartPart
  legend?: ChartPart
  grid?: ChartPart
  tooltip?: ChartPart
  color?: string[]
  xAxis?: ChartPart | ChartPart[]
  yAxis?: ChartPart | ChartPart[]
  series?: ChartSeries[]
}

/** A labelled bar of a ranking. */
export interface RankRow {
  label?: string
  value?: string | number | null
  color?: string
}

/** A chart whose values are all written in the way of its first measure. */
export interface MeasuredOption extends ChartOption {
  element?: string
  measure?: Measure[]
  /** With a legend of our own, which lists values too. */
  customLegend?: boolean
  /** With a ranking above it. */
  customMixChart?: boolean
  customMixChartData?: RankRow[]
  customRankUnit?: string
}

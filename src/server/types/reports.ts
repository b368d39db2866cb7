// What the servers send to be drawn: charts, reports, and the reports that one may subscribe to.

import type { ApplicationGroup } from './applications'

/** Names the function that writes the values, since an option from the server is data and holds no functions. */
export type ValueFormatterKey =
  | 'valueFormatterWan'
  | 'valueFormatterPercent'
  | 'valueFormatterMoney'
  | 'valueFormatterNum'
  | 'valueFormatterPerson'
  | 'valueFormatterCompanies'

/** How values are written. The first measure holds for the whole chart, each one for the series at the same index. */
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
  label?: ChartPart & { position?: string }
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
  value?: string | number
  color?: string
}

/** A chart whose values are all written in the way of its first measure. */
export interface MeasuredOption extends ChartOption {
  element?: string
  measure?: Measure[]
  /** The chart has the app's own legend, which also lists the values. */
  customLegend?: boolean
  /** The chart has a ranking above it. */
  customMixChart?: boolean
  customMixChartData?: RankRow[]
  customRankUnit?: string
}

/** A block of a report. Its numbers are often texts, such as "20", "50%,55%" or "null". */
export interface ReportItem extends MeasuredOption {
  id: string
  element?: 'Rank' | 'MixChart' | 'Pillar' | 'Pie' | 'Tabulated' | 'CustomRank'
  /** One unit is 2 rpx. */
  containerHeight?: number | string
  titleBar?: ReportTitleBar
  /** Only for "Tabulated". */
  analogData?: ReportListBlock
  /** Only for "CustomRank", like the next three. */
  list?: BarPair[]
  color1?: string
  color2?: string
  xAxisTickLen?: number
}

export interface ReportTitleBar {
  show?: boolean
  text?: string
  unit?: string
  color?: string
  isShowMore?: boolean
  /** The page that shows more. */
  url?: string
}

export interface BarPair {
  label1?: string
  value1?: string | number
  label2?: string
  value2?: string | number
}

export interface ReportDay {
  month: string | number
  day: string | number
}

export type ReportRow = Record<string, string | number | string[] | ReportDay | null | undefined>

/** Names the fields of a row that are shown. */
export interface ReportFieldMap {
  mainTitleText?: string
  mainTitleTag?: string
  subTitleText?: string | { prop: string; text?: string; color?: string; unit?: string }[]
  subTitlePrice?: string
  subTitlePriceUnit?: string
  date?: string
}

export interface ReportListBlock {
  /** 0 a list, 1 dated cards, 2 a table, 3 labelled fields. */
  type?: number
  list: ReportRow[]
  /** For a table, its columns. */
  head: ReportFieldMap | { text: string; prop: string; color?: string }[]
}

export interface Problem {
  /** Who is responsible. */
  name?: string
  phone?: string
  prj_name?: string
  problem?: { text?: string; urls?: string[] }
  reply?: { text?: string; urls?: { url: string }[] }
}

export interface ProblemLists {
  rectification?: Problem[]
  notRectification?: Problem[]
}

export interface ConstructionAnalysisData {
  prjFine?: string | number
  prjBonus?: string | number
  quality?: ProblemLists
  safety?: ProblemLists
  complaint?: ProblemLists
}

export interface WsTableColumn {
  key: string
  label: string
  isShow?: boolean
  /** The column stays in sight while the others scroll sideways. */
  isFixed?: boolean
  isSum?: boolean
  isTag?: boolean
  filter?: { options: { label: string; value: string }[] }
  measureFormat?: string
  measureMonad?: string
  /** The colour of the column's texts, not of their background. */
  bgColor?: string
}

/** A block of an older statement. */
export type StatementBlock =
  | { element: 'Caption'; title: string }
  | { element: 'Text'; valueText: string }
  | { element: 'Linellae'; lineType?: string; color?: string; isOverstriking?: boolean }
  | {
      element: 'Tabulated'
      title?: { text?: string }
      head: WsTableColumn[]
      body: Record<string, unknown>[]
      serial?: { isSerial?: boolean }
    }
  | (ChartOption & { element?: 'Pillar' | 'Rank' | 'Pie' })

export interface ReportSubscription {
  report_id: string
  report_name: string
  report_intro?: string
  /** A group's `dict_value`. */
  report_group?: string
  /** 100 subscribed, 200 not; anything else waits for an administrator. */
  status: number
  app_style?: string
  icon_url?: string
}

export interface ReportCatalog {
  report_list?: ReportSubscription[]
  group_list?: ApplicationGroup[]
}

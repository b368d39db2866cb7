// The blocks that reports are made of, as the real server writes them: with many of their numbers as texts.
import type { Measure, ReportItem, ReportListBlock, ReportRow } from '@/server/types'

type Block = Omit<ReportItem, 'id'>
export type Amounts = Record<string, string>

const PALETTE = ['#5B8FF9', '#5AD8A6', '#F6BD16', '#E8684A', '#6DC8EC', '#9270CA', '#FF9D4D', '#269A99']
const WAN: Measure[] = [{ kwValueFormatter: 'valueFormatterWan', measureShow: true }]
const ALL_ROWS = '/pages/reportForms/AllReportList/index'

const titleBar = (text: string, unit = '') => ({ show: true, text, unit, color: '#3F9DFC' })
const legend = { top: '0', left: 'center', right: '', bottom: 'null', itemWidth: '10', itemHeight: '6' }
const tooltip = { trigger: 'axis', axisPointer: { type: 'shadow' } }
const slicesOf = (amounts: Amounts) =>
  Object.entries(amounts).map(([name, value]) => ({ name, value, show: true }))

/** Upright bars, side by side or, with `isStacked`, on top of each other. */
export function pillars(
  text: string,
  names: string[],
  series: Record<string, string[]>,
  isStacked = false,
): Block {
  return {
    element: 'Pillar',
    containerHeight: '260',
    titleBar: titleBar(text),
    measure: WAN,
    color: PALETTE,
    tooltip,
    legend: { ...legend, icon: 'roundRect' },
    grid: { top: '60', left: '8', right: '8', bottom: '4' },
    xAxis: { type: 'category', data: names },
    yAxis: [{ type: 'value', name: '单位(万元)', nameTextStyle: { padding: '0,0,0,20' } }],
    series: Object.entries(series).map(([name, data]) => ({
      type: 'bar',
      name,
      data,
      barMaxWidth: 24,
      ...(isStacked && { stack: 'value' }),
    })),
  }
}

/** Lying bars in one line for each name, with the scale above them. */
export function ranking(text: string, names: string[], series: Record<string, string[]>): Block {
  return {
    element: 'Rank',
    containerHeight: String(60 + 34 * names.length),
    titleBar: titleBar(text, '万元'),
    measure: WAN,
    color: PALETTE,
    tooltip,
    legend: { ...legend, icon: 'roundRect' },
    grid: { top: '30', left: '8', right: '20', bottom: '8' },
    xAxis: { type: 'value', position: 'top' },
    yAxis: { type: 'category', data: names },
    series: Object.entries(series).map(([name, data], index) => ({
      type: 'bar',
      name,
      data,
      stack: 'value',
      barWidth: 18,
      label: { show: true, position: 'insideRight', color: '#fff', fontSize: 12 },
      itemStyle: { borderRadius: index ? [0, 9, 9, 0] : 0 },
    })),
  }
}

/** A ring with the legend that lists its values. */
export function ring(text: string, amounts: Amounts): Block {
  return {
    element: 'Pie',
    containerHeight: '220',
    titleBar: titleBar(text),
    measure: WAN,
    color: PALETTE,
    tooltip: { trigger: 'item' },
    title: {
      text: '{a|合计}\\n{b|#0#}',
      left: '26%',
      top: 'center',
      textAlign: 'center',
      textStyle: {
        rich: { a: { fontSize: 12, padding: '0,0,6,0' }, b: { fontSize: 12, fontWeight: 'bold' } },
      },
    },
    customLegend: true,
    legend: { ...legend, icon: 'circle', itemWidth: '7', top: 'center', left: '', right: '4' },
    series: [
      {
        type: 'pie',
        center: '27%,50%',
        radius: '56%,80%',
        label: { show: false },
        labelLine: { show: false },
        data: slicesOf(amounts),
      },
    ],
  }
}

/** A ranking above a pie of the same amounts. */
export function rankedPie(text: string, amounts: Amounts): Block {
  return {
    element: 'MixChart',
    containerHeight: '240',
    titleBar: titleBar(text),
    measure: WAN,
    color: PALETTE,
    tooltip: { trigger: 'item' },
    title: { text: '共#0#', left: 'center', bottom: '0', textStyle: { fontSize: 14 } },
    customMixChart: true,
    customRankUnit: '万元',
    customMixChartData: Object.entries(amounts).map(([label, value], index) => ({
      label,
      value,
      color: PALETTE[index % PALETTE.length],
    })),
    series: [{ type: 'pie', center: '50%,45%', radius: '0,70%', data: slicesOf(amounts) }],
  }
}

/** Two joined bars in one line for each name. */
export function pairs(
  text: string,
  labels: [string, string],
  rows: [name: string, first: string, second: string][],
): Block {
  return {
    element: 'CustomRank',
    titleBar: titleBar(text),
    measure: WAN,
    color1: '#5B8FF9',
    color2: '#5AD8A6',
    xAxisTickLen: 4,
    list: rows.map(([name, value1, value2]) => ({
      label1: `${name}${labels[0]}`,
      value1,
      label2: labels[1],
      value2,
    })),
  }
}

/** `isWhole` offers a page with all of its rows. */
export function list(
  text: string,
  type: 0 | 1 | 2 | 3,
  head: ReportListBlock['head'],
  rows: ReportRow[],
  isWhole = false,
): Block {
  return {
    element: 'Tabulated',
    titleBar: { ...titleBar(text), isShowMore: isWhole, url: isWhole ? ALL_ROWS : '' },
    measure: [{ measureUnit: 'self', measureMonad: '元' }],
    analogData: { type, head, list: rows },
  }
}

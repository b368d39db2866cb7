// The look of our charts, by type. Whatever a page's option says wins over these defaults.
const color = '#1890FF #91CB74 #FAC858 #EE6666 #73C0DE #3CA272 #FC8452 #9A60B4 #ea7ccc'.split(' ')

/** For the series that a page tells apart by itself. */
export const CHART_COLORS = {
  blue: '#5B8FF9',
  green: '#5AD8A6',
  red: '#E8684A',
  pink: '#FF99C3',
  slate: '#5D7092',
  azure: '#1890FF',
  indigo: '#5470c6',
  sky: '#73c0de',
  turquoise: '#4BDCD6',
  brightBlue: '#009DFF',
  coral: '#FE757C',
  lightBlue: '#5AB8F7',
}

export const chartDefaults = {
  lineBar: {
    color,
    tooltip: { trigger: 'axis', axisPointer: { type: 'cross' } },
    legend: { type: 'scroll' },
    series: { type: 'line', barMaxWidth: 30 },
  },
  pie: {
    color,
    tooltip: { trigger: 'item' },
    legend: { type: 'scroll', left: 'center', bottom: 0, pageButtonPosition: 'start' },
    series: {
      type: 'pie',
      radius: '60%',
      minAngle: 1,
      label: { show: false, position: 'center' },
      labelLine: { show: false },
    },
  },
}

export type ChartType = keyof typeof chartDefaults

export const axisDefaults = {
  // The tooltip names the category already.
  category: { type: 'category', axisPointer: { type: 'shadow', label: { show: false } } },
  value: {
    type: 'value',
    // Negative values must not be cut off.
    min: ({ min }: { min: number }) => (min < 0 ? null : 0),
  },
}

/** An axis without any value still has a scale. */
export const EMPTY_SCALE = { max: 10, splitNumber: 5 }

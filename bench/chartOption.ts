/** What each chart of the measured reports shows, and the one of the bare page. */
const months = Array.from({ length: 12 }, (_, index) => `${index + 1}月`)

export const chartOption = {
  tooltip: { trigger: 'axis' },
  legend: {},
  grid: { top: 60 },
  xAxis: { type: 'category', data: months },
  yAxis: [{ type: 'value', name: '单位(万元)' }],
  series: ['产值', '成本', '收款'].map((name, place) => ({
    type: 'bar' as const,
    name,
    data: months.map((_, index) => String(100 + ((index * 37 + place * 51) % 90))),
  })),
}

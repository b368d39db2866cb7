// The parts of ECharts that our charts need, in the app's colours. This file is only fetched with the first chart.
import { BarChart, LineChart, PieChart } from 'echarts/charts'
import { GridComponent, LegendComponent, TitleComponent, TooltipComponent } from 'echarts/components'
import { init, use, type EChartsType } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
import { SVGRenderer } from 'echarts/renderers'

use([BarChart, LineChart, PieChart])
use([GridComponent, LegendComponent, TitleComponent, TooltipComponent, LabelLayout, SVGRenderer])

/** The look of all that an option leaves open. Texts look like those of the element `box`. */
function themeOf(box: HTMLElement) {
  const { color, fontFamily, fontSize } = getComputedStyle(box)
  const tokens = getComputedStyle(document.documentElement)
  const token = (name: string) => tokens.getPropertyValue(`--color-${name}`)
  const text = { color, fontFamily, fontSize: parseFloat(fontSize) }
  const line = { lineStyle: { color: token('line') } }
  const axis = { axisLine: line, axisTick: line, splitLine: line, axisLabel: text, nameTextStyle: text }
  const values = { label: text, labelLayout: { hideOverlap: true } }
  return {
    textStyle: text,
    title: {
      textStyle: {
        ...text,
        fontSize: text.fontSize + 2,
        lineHeight: text.fontSize + 6,
        fontWeight: 'normal',
        color: token('text'),
      },
      subtextStyle: text,
    },
    legend: {
      itemWidth: 16,
      itemHeight: 10,
      textStyle: text,
      pageTextStyle: text,
      pageIconSize: 12,
      pageIconColor: token('primary'),
    },
    tooltip: {
      confine: true,
      // On one line, the long name of a project would push the amounts below it out of the chart.
      extraCssText: 'white-space: normal; overflow-wrap: anywhere',
      // A finger that scrolls past the chart must not open a tooltip.
      ...(matchMedia('(hover: none)').matches && { triggerOn: 'click' }),
      transitionDuration: 0,
      textStyle: { ...text, color: token('text') },
      axisPointer: { label: { backgroundColor: color } },
    },
    categoryAxis: { ...axis, axisLabel: { ...text, width: 8 * text.fontSize, overflow: 'truncate' } },
    valueAxis: { ...axis, axisLabel: { ...text, hideOverlap: true }, splitNumber: 4 },
    bar: values,
    line: values,
    pie: {
      label: { ...text, overflow: 'break', bleedMargin: 0 },
      labelLine: { length: 8, length2: 5 },
    },
  }
}

export function createChart(box: HTMLElement): EChartsType {
  return init(box, themeOf(box), { renderer: 'svg' })
}

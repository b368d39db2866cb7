import { BarChart } from 'echarts/charts'
import { GridComponent, LegendComponent, TooltipComponent } from 'echarts/components'
import { init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { chartOption } from '../../chartOption'

use([BarChart, GridComponent, LegendComponent, TooltipComponent, SVGRenderer])

const page = document.querySelector('#app') as HTMLElement
const box = document.createElement('div')
const button = document.createElement('button')
box.style.height = '260px'
button.textContent = '图表'
page.append(button, box)

let chart: ReturnType<typeof init> | undefined
button.addEventListener('click', () => {
  chart?.dispose()
  chart = init(box, undefined, { renderer: 'svg' })
  chart.setOption({ animation: false, ...chartOption })
})

import type { ChartOption } from '@/server'
import type { Page } from '@/shell'
import type { ChartType } from './chartDefaults'

interface FullScreenChartRequest {
  option: ChartOption
  chartType?: ChartType
}

declare module '@/shell' {
  interface PageTable {
    'pages/object/prjEchartbig': Page<{ val: FullScreenChartRequest }>
  }
}

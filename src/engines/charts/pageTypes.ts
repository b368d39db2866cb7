import type { Page } from '@/shell'
import type { ChartType } from './chartDefaults'
import type { TemplateOption } from './completeOption'

interface FullScreenChartRequest {
  option: TemplateOption
  chartType?: ChartType
}

declare module '@/shell' {
  interface PageTable {
    'pages/object/prjEchartbig': Page<{ val: FullScreenChartRequest }>
  }
}

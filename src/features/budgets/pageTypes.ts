import type { ApplicationQuery, CusFormExplain } from '@/engines/applications'
import type { RecordMessage, RecordQuery } from '@/engines/records'
import type { CostGroup, MonitoredCost, MonitoredFigures, MonitoredProject } from '@/server'
import type { Page } from '@/shell'

/** Without a `type`, the page shows the monitored projects, with "look" a sample, else the subjects of one cost group. */
interface MonitoringQuery {
  type?: 'look' | 'detailsList'
  configType?: CostGroup
  detailsList?: MonitoredCost[]
  customData?: { ruleConfig?: MonitoredFigures['config']; hetongzongjine?: unknown }
}

declare module '@/shell' {
  interface PageTable {
    'pages/custom/budgetcheck': Page<MonitoringQuery>
    'pages/custom/budgetcheckDetails': Page<{ budgetList: MonitoredProject }>
    'pages/custom/budgetChange/budgetChangeIndex': Page<ApplicationQuery, undefined, CusFormExplain>
    'pages/custom/budgetChange/budgetDetail': Page<RecordQuery, undefined, RecordMessage>
    'pages/custom/businessPlan/businessPlanIndex': Page<ApplicationQuery, undefined, CusFormExplain>
    'pages/custom/businessPlan/businessPlanDetail': Page<RecordQuery, undefined, RecordMessage>
  }
}

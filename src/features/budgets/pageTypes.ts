import type { ApplicationQuery, CusFormExplain } from '@/engines/applications'
import type { RecordMessage, RecordQuery } from '@/engines/records'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/custom/budgetChange/budgetChangeIndex': Page<ApplicationQuery, undefined, CusFormExplain>
    'pages/custom/budgetChange/budgetDetail': Page<RecordQuery, undefined, RecordMessage>
    'pages/custom/businessPlan/businessPlanIndex': Page<ApplicationQuery, undefined, CusFormExplain>
    'pages/custom/businessPlan/businessPlanDetail': Page<RecordQuery, undefined, RecordMessage>
  }
}

import type { RecordQuery } from '@/engines/records'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/custom/materialinvoiceFill': Page<RecordQuery>
    'pages/custom/laborinvoiceFill': Page<RecordQuery>
    'pages/custom/subinvoiceFill': Page<RecordQuery>
    'pages/custom/otherinvoiceFill': Page<RecordQuery>
    'pages/custom/projectincomeFill': Page<RecordQuery>
  }
}

import type { ApplicationQuery, CusFormExplain, RecordToEdit } from '@/engines/applications'
import type { RecordMessage, RecordQuery } from '@/engines/records'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/custom/bond/bondIndex': Page<ApplicationQuery, undefined, CusFormExplain>
    'pages/custom/guaranteeHandle/guaranteeHandleIndex': Page<ApplicationQuery, undefined, CusFormExplain>
    'pages/custom/guaranteeHandle/guaranteeHandleDetail': Page<RecordQuery, undefined, RecordMessage>
    'pages/custom/bond/bondRevise': Page<RecordToEdit, undefined, RecordMessage>
  }
}

import type { ApplicationQuery, CusFormExplain, RecordToEdit } from '@/engines/applications'
import type { RecordMessage } from '@/engines/records'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/custom/bond/bondIndex': Page<ApplicationQuery, undefined, CusFormExplain>
    'pages/custom/bond/bondRevise': Page<RecordToEdit, undefined, RecordMessage>
  }
}

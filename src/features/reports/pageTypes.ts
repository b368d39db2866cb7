import type { MessageReport } from '@/engines/messages'
import type { MsgRecord, ReportItem } from '@/server'
import type { Page } from '@/shell'

/** The fields of the message that brought a report. A notification names the report by `searchId`. */
type ReportQuery = Partial<MsgRecord> & { searchId?: string }

type ReportPage = Page<ReportQuery, undefined, Partial<MessageReport>>

declare module '@/shell' {
  interface PageTable {
    'pages/reportForms/index': ReportPage
    'pages/reportForms/ConstructionAnalysis/index': ReportPage
    'pages/custom/statement': ReportPage
    /** One block of a report, with all of its rows. */
    'pages/reportForms/AllReportList/index': Page<Partial<ReportItem> & { titleText?: string }>
  }
}

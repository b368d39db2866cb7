import type {
  InvoiceSign,
  PartnerRecordsQuery,
  ProjectFilter,
  ProjectTabGrant,
  ProjectTabKey,
} from '@/server'
import type { Page } from '@/shell'
import type { RecordListName } from './lists/recordLists'

export interface ProjectHead {
  project_sn: string
  project_name: string
}

/** The records behind a figure: a project's list by its name, or those behind one amount of a partner. */
type ProjectListQuery =
  | { name: string; titleText: string; sn: string; url: RecordListName | 'api_project_overview_datum' }
  | { name: string; pageType: 'cl' | 'lw' | 'fb'; params: PartnerRecordsQuery }

interface ProjectQuery {
  sn: string
  proName: string
}

declare module '@/shell' {
  interface PageTable {
    'pages/object/prjOverview': Page<{
      head: ProjectHead
      headData: ProjectTabGrant[]
      /** The tab to begin with, if not the first. */
      tabToggle?: ProjectTabKey
    }>
    'pages/object/prjTotal': Page<{ value: ProjectFilter; type: 'sign' | 'production' }>
    'pages/object/prjList': Page<{ obj: ProjectListQuery }>
    'pages/object/prjOutput': Page<ProjectQuery>
    'pages/object/prjInvoiceList': Page<{ sn: string; sign: InvoiceSign | 'output' }>
    /** "history" shows the planned payments instead of the real ones. */
    'pages/object/prjCapita': Page<ProjectQuery & { type?: 'history' }>
    'pages/object/prjCostdetails': Page<ProjectQuery>
    'pages/object/prjLabour': Page<{ project_sn: string; prjName: string }>
  }
}

import type { MessageReport } from '@/engines/messages'
import type { LabourMonthRow, LabourUser, MsgRecord } from '@/server'
import type { Page } from '@/shell'

interface SiteQuery {
  sn: string
  titleText: string
  /** The project's name. */
  subTitleText: string
}

/** The message that has led there. */
type DecisionPage = Page<{ option: MsgRecord }, undefined, Partial<MessageReport>>

declare module '@/shell' {
  interface PageTable {
    'pages/object/prj_attend/index': Page<{ obj: SiteQuery }>
    'pages/object/prj_attend/components/attenUserClock': Page<{
      option: LabourMonthRow
      /** "YYYY-MM" */
      month: string
      sn: string
    }>
    'pages/object/prj_attend/components/addLaborUser': Page<{
      project_sn: string
      titleText: string
      user?: LabourUser
    }>
    'pages/object/prj_attend/replacement': DecisionPage
    'pages/object/prj_attend/laborUserApprove': DecisionPage
    /** `searchList` goes into the list's request. */
    'pages/object/prjLaborUser': Page<{ option: SiteQuery & { searchList?: { labor_type: string } } }>
  }
}

import type { MessageReport } from '@/engines/messages'
import type { HiredWorker, MsgRecord, WorkerForm, WorkerMonth } from '@/server'
import type { Page } from '@/shell'

interface WorkersQuery {
  sn: string
  titleText: string
  /** The project's name. */
  subTitleText: string
}

/** The message that has led there. */
type DecisionPage = Page<{ option: MsgRecord }, undefined, Partial<MessageReport>>

declare module '@/shell' {
  interface PageTable {
    'pages/object/prj_attend/index': Page<{ obj: WorkersQuery }>
    'pages/object/prj_attend/components/attenUserClock': Page<{
      option: WorkerMonth
      /** "YYYY-MM" */
      month: string
      sn: string
    }>
    /** Answers with what has been saved. */
    'pages/object/prj_attend/components/addLaborUser': Page<
      { project_sn: string; titleText: string; user?: HiredWorker },
      Omit<WorkerForm, 'project_sn'>
    >
    'pages/object/prj_attend/replacement': DecisionPage
    'pages/object/prj_attend/laborUserApprove': DecisionPage
    /** `searchList` goes into the list's request. */
    'pages/object/prjLaborUser': Page<{ option: WorkersQuery & { searchList?: { labor_type: string } } }>
  }
}

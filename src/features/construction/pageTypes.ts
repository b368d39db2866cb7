import type { PartFilterData, PartRecord, SubItem, TemplateType } from '@/server'
import type { Page } from '@/shell'

export interface ScheduleQuery {
  prjName: string
  project_sn: string
  /** 1 for this month, 2 for the whole time. */
  type: 1 | 2
}

/** What the schedule page offers to the pages above it. */
export interface SchedulePage {
  /** Loads the parts again. */
  getPositionData(): unknown
  /** Loads the filters again, and then the parts. */
  getFilterConditionsData(): unknown
  /** Loads the statistics again. */
  getDataFn(): unknown
}

/** What the page of a part offers to the pages above it. */
export interface PartPage {
  /** Loads its works again, after a change from the first page on. */
  getListsFn(fromStart: boolean): unknown
}

interface PartQuery {
  area_id: string
  project_sn: string
  /** The project's name. */
  title: string
  templateType: TemplateType
}

interface WorkQuery {
  part: PartRecord
  info: SubItem
  prjName: string
  templateType: TemplateType
}

declare module '@/shell' {
  interface PageTable {
    'pages/object/prjSchedule': Page<ScheduleQuery>
    'pages/object/prjAddPosition': Page<ScheduleQuery, undefined, PartFilterData | []>
    'pages/object/prjAreaList': Page<PartQuery>
    'pages/object/prjAreaEdit': Page<WorkQuery>
    'pages/object/prjAddSubProject': Page<{ project_sn: string; area_id: string }>
  }
}

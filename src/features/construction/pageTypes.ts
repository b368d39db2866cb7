import type { PartRecord, SubItem, TemplateType } from '@/server'
import type { Page } from '@/shell'
import type { PartFilters } from './parts/requests'

export interface ScheduleQuery {
  prjName: string
  project_sn: string
  /** 1 for this month, 2 for the whole time. */
  type: 1 | 2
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

interface WorkMessage {
  /** Called once the work has been reported on or, without an argument, deleted. */
  onChanged: (work?: SubItem) => void
}

declare module '@/shell' {
  interface PageTable {
    'pages/object/prjSchedule': Page<ScheduleQuery>
    'pages/object/prjAddPosition': Page<{ project_sn: string }, undefined, PartFilters>
    'pages/object/prjAreaList': Page<PartQuery>
    'pages/object/prjAreaEdit': Page<WorkQuery, undefined, WorkMessage>
    'pages/object/prjAddSubProject': Page<{ project_sn: string; area_id: string }>
  }
}

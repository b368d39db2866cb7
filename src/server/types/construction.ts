// The construction parts of a project: what is built where, how far it has come, and who has reported it.
import type { StoredFile } from './files'
import type { ProjectQuery } from './projects'

/** How a project's parts are structured: by building, unit, floor and room, in fewer levels, or as one plain list. */
export type TemplateType = 'residence' | 'hotel' | 'hospital' | 'custom'

/** The names of a part, from the top level down, and its house type or class. */
export interface PartNames {
  /** The building; the part itself in a "custom" project. */
  area_name: string
  area_second: string
  area_third: string
  area_four: string
  area_type: string
}

/** In man-days, as a number or its text. */
export type Labour = number | string

export interface ConstructionPart extends PartNames {
  id: string
  /** The picture of its house type. */
  area_type_image?: string
  total_acreage: Labour
  total_finish: Labour
  /** Its share of the project's labour, in percent. */
  weight: Labour
  /** Who has entered the part. */
  handle_name: string
}

export interface PartUnit {
  area_second: string
  area_third?: string[]
}

export interface PartBuilding {
  area_name: string
  area_second?: PartUnit[]
}

export interface PartFilterData {
  area_position?: PartBuilding[]
  area_type?: (string | null)[]
  template?: { type: TemplateType }
}

/** An empty criterion restricts nothing. */
export interface PartSearch {
  area_name: string
  area_second: string
  area_third: string[]
  area_type: string[]
}

/** A new part has no `id`, and only the names that were entered. */
export interface PartForm extends ProjectQuery, Partial<PartNames> {
  id?: string
}

/** A node in the tree of a project's parts. A part is a leaf and has an `id`. Any other node has `children`. */
export interface PartTreeNode {
  id?: string
  label: string
  /** The name at its level, such as `area_third` at the third. */
  value: string
  area_type?: string
  children?: PartTreeNode[]
}

/** A picture or a video of a sub-item. */
export interface ReportFile extends StoredFile {
  type: 'pic' | 'video'
  /** The name without its extension. */
  title: string
  /** The extension, without its dot. */
  logType: string
}

/** One of a part's works. */
export interface SubItem {
  id: string
  area_id: string
  project_sn: string
  sub_name: string
  acreage: Labour
  plan_start_time: string
  plan_finish_time: string
  /** 0 to 100. */
  progress_rate: number | string
  /** The day of the last report; empty before the first. */
  reporting_time?: string
  images?: ReportFile[]
  company_id?: string
}

export type SubItemForm = Pick<
  SubItem,
  'area_id' | 'project_sn' | 'sub_name' | 'acreage' | 'plan_start_time' | 'plan_finish_time'
> & {
  /** The further parts that get the same sub-item. */
  use_other: string[]
}

/** The whole sub-item, and the further parts whose sub-item of the same name takes over its progress and date. */
export type ProgressReport = Omit<SubItem, 'company_id'> & { use_other: string[] }

/** Names the entry that a report has made in its sub-item's history. */
export interface ProgressLogKey {
  detail_id: string
  record_id: string
}

/** A `ConstructionPart`, as the part's own page gets it. */
export type PartRecord = Omit<ConstructionPart, 'total_acreage' | 'total_finish' | 'weight'> & {
  acreage: Labour
}

export interface SubItemList {
  list: SubItem[]
  page: number
  last_page: number
  /** The part itself. It comes only if the query asks for it. */
  main?: PartRecord
}

/** A file by its id, its name and its extension. */
export interface LoggedFile {
  id: string
  title: string
  type: string
}

export type ProgressLogItem =
  | {
      type: 'base'
      field_sign: string
      title: string
      oldVal: string | number | undefined
      value: string | number | undefined
      /** The value is shown in the title of the log entry, not among its changes. */
      isHide: boolean
    }
  | { type: 'File'; field_sign: 'images'; title: string; adds: LoggedFile[]; dels: LoggedFile[] }

export interface ProgressLog extends ProgressLogKey {
  /** Absent for as long as nobody has logged what the report has changed. */
  describe?: ProgressLogItem[]
  user_name: string
  /** In seconds. For a deleted entry, the time of its deletion. */
  update_time: number
  /** Who has deleted the entry. */
  del_name?: string
}

/** An entry of the statistics: a building, a unit or a part. */
export interface PartProgressNode {
  name: string
  weight: number
  plan: number
  finish: number
  /** The part to open. */
  area_id?: string
  children?: (PartProgressNode | null)[]
}

export interface ProgressTrend {
  title?: string
  xAxis?: string[]
  /** Settings of the axis, in the chart library's words. */
  yAxis?: Record<string, unknown>
  series?: { name?: string; data?: number[]; stack?: string }[]
}

/** The statistics of one month. `view_progress` comes only if the query asks for it. */
export interface MonthStatistics {
  progress_trend?: ProgressTrend
  view_progress?: (PartProgressNode | null)[]
}

export interface TotalStatistics {
  progress_trend?: ProgressTrend
  /** `describe` explains the figures; every other member is an entry. */
  view_progress?: { describe?: string } & Record<string, PartProgressNode | string | undefined>
}

/** What a template calls one of the lists that are entered for an import. */
interface ImportWording {
  name: string
  button: string
  desc: string
}

/** A template by its key, and the works that it begins with. */
export interface SubTemplate {
  templateType: string
  templateName: string
  templateItemize?: string[]
}

export interface ImportTemplate {
  type: TemplateType
  title: string
  /** The house types or classes. */
  method: ImportWording
  /** The buildings or parts. */
  postion: ImportWording
  template: SubTemplate[]
}

export interface TemplateChoice {
  type: TemplateType
  template_type: string
}

export interface ImportOffers {
  config: ImportTemplate[]
  /** The template from which the project's parts were imported, if they were. */
  template?: Partial<TemplateChoice>
}

export interface ImportedWork {
  name: string
  workload: number
  /** The first and the last day. */
  time: string[]
}

interface ImportedRoom {
  title: string
  type: string
  /** The id of the house type. */
  id: string
  subItems: ImportedWork[]
}

interface ImportedLevel<Child> {
  title: string
  children: Child[]
}

export type ImportedBuilding = ImportedLevel<ImportedLevel<ImportedLevel<ImportedRoom>>>
export type ImportedPart = Omit<ImportedRoom, 'id'>

/** One building or part of an import. The first batch replaces all parts that the project has. */
export interface ImportBatch extends ProjectQuery, TemplateChoice {
  /** The house types or classes. */
  area_type_method: { title: string; image: string }[]
  /** The number of this batch, counted from 1. */
  batch: number
  data: [ImportedBuilding | ImportedPart]
}

import type { PartNames, ProgressLogItem, SubItem, TemplateType } from '@/server/types'
import { nextId, type World } from '../../world.ts'

/** What a report may change, and what comes back when it is reverted. */
type WorkState = Required<Omit<SubItem, 'id' | 'area_id' | 'project_sn' | 'company_id'>>

export interface Report {
  id: string
  userId: string
  /** In ms. */
  time: number
  before: WorkState
  describe: ProgressLogItem[]
}

export interface Work extends WorkState {
  id: string
  /** The newest first. */
  reports: Report[]
  revertedReports: (Report & { revertedBy: string; revertedAt: number })[]
}

export interface Part extends PartNames {
  id: string
  userId: string
  works: Work[]
}

/** The parts of one project. */
export interface Construction {
  project_sn: string
  type: TemplateType
  /** The key of the template that they were imported from. */
  template_type?: string
  /** How many buildings or parts of that import have arrived. */
  importedBatches?: number
  /** Whose import that is. */
  importedBy?: string
  /** The house types or classes that have a picture. */
  types: { title: string; image: string }[]
  parts: Part[]
}

declare module '../../world.ts' {
  interface World {
    constructions: Construction[]
  }
}

export function findConstruction(world: World, projectSn: string): Construction | undefined {
  return world.constructions.find(({ project_sn }) => project_sn === projectSn)
}

type PartInput = Partial<PartNames> & { userId: string }

export function addPart(world: World, construction: Construction, names: PartInput): Part {
  const none = { area_name: '', area_second: '', area_third: '', area_four: '', area_type: '' }
  const part: Part = { id: nextId(world), ...none, ...names, works: [] }
  construction.parts.push(part)
  return part
}

export type WorkInput = Pick<WorkState, 'sub_name' | 'acreage' | 'plan_start_time' | 'plan_finish_time'>

export function newWork(world: World, input: WorkInput): Work {
  const start = { progress_rate: 0, reporting_time: '', images: [] }
  return { id: nextId(world), ...start, ...input, reports: [], revertedReports: [] }
}

export function addWork(world: World, part: Part, input: WorkInput): Work {
  const work = newWork(world, input)
  part.works.push(work)
  return work
}

export function stateOf(work: WorkState): WorkState {
  const { sub_name, acreage, plan_start_time, plan_finish_time, progress_rate, reporting_time, images } = work
  return { sub_name, acreage, plan_start_time, plan_finish_time, progress_rate, reporting_time, images }
}

/** Changes a work and notes that in its history, for now with the progress only. */
export function addReport(
  world: World,
  work: Work,
  userId: string,
  changes: Partial<WorkState>,
  time = world.now(),
): Report {
  const before = stateOf(work)
  Object.assign(work, changes)
  const change = (field_sign: 'progress_rate' | 'reporting_time', title: string): ProgressLogItem => ({
    type: 'base',
    field_sign,
    title,
    oldVal: before[field_sign],
    value: work[field_sign],
    isHide: true,
  })
  const describe = [change('progress_rate', '完成进度'), change('reporting_time', '上报日期')]
  const report: Report = { id: nextId(world), userId, time, before, describe }
  work.reports.unshift(report)
  return report
}

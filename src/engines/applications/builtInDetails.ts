// The parts with which built-in applications show their records on common pages. They live in the features, which no
// engine may import: `main.ts` says how they are fetched.
import type { Component } from 'vue'
import type { BusinessRecord, FlowLogEntry, FlowNode, FlowStep } from '@/server'
import { BUILT_IN_APPLICATIONS, type BuiltInApplication, type PageDataType } from './builtIn'

export interface PartFile {
  default: Component
  /** What the part shows as its `record`. It is asked for while the approval itself loads, and shows no failure. */
  fetchRecord?: (run_flow_step_id: string) => Promise<unknown>
}

type FetchPart = (pageDataType: PageDataType) => Promise<PartFile>

let fetchPart: FetchPart

export function connectParts(fetch: FetchPart): void {
  fetchPart = fetch
}

interface Subject extends Partial<FlowStep> {
  pageDataType?: PageDataType
  customData?: object
  /** Hears of the record that the part has loaded. */
  onKwCustomRepairData?: (answer: { data: BusinessRecord }) => void
}

export interface BuiltInDetail {
  application: BuiltInApplication
  part: Component
  inputs: Record<string, unknown>
}

/** What the common details page hands to an application's edit page. */
export interface RecordToEdit {
  isEdit: true
  ca_id: string
  app_id?: string
  editData?: BusinessRecord['data']
  /** The one that runs. */
  flow?: readonly FlowNode[] | null
  processLogData: readonly FlowLogEntry[]
  isurgent: boolean
  /** Of a replaced card. */
  date?: string
}

function inputsOf(
  { loadsBy }: BuiltInApplication,
  { run_flow_id, run_flow_step_id, customData = {}, onKwCustomRepairData }: Subject,
) {
  if (loadsBy === 'record') return { mainData: customData, onKwCustomRepairData }
  if (loadsBy === 'flow') return { isModule: true, r_f_id: run_flow_id, r_f_s_id: run_flow_step_id }
  return { isModule: true, run_flow_step_id }
}

/** An ordinary application has no part, and gets nothing. */
export async function loadBuiltInDetail(subject: Subject): Promise<BuiltInDetail | undefined> {
  const application = BUILT_IN_APPLICATIONS.find(({ pageDataType }) => pageDataType === subject.pageDataType)
  if (!application?.pageDataType) return undefined
  const { default: part, fetchRecord } = await fetchPart(application.pageDataType)
  const record = await fetchRecord?.(subject.run_flow_step_id ?? '')
  return { application, part, inputs: { ...inputsOf(application, subject), record } }
}

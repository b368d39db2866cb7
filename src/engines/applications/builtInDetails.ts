// The embedded views of built-in applications, for the common pages. They live in the features, which no
// engine may import. So `main.ts` hands in the function that fetches them.
import type { Component } from 'vue'
import type { BusinessRecord, FlowNode, FlowStep } from '@/server'
import { BUILT_IN_APPLICATIONS, type BuiltInApplication, type PageDataType } from './builtIn'

export interface EmbeddedFile {
  default: Component
  /** Fetches the `record` of the view. This runs while the approval itself loads, and shows no failure. */
  fetchRecord?: (run_flow_step_id: string) => Promise<unknown>
}

type FetchEmbedded = (pageDataType: PageDataType) => Promise<EmbeddedFile>

let fetchEmbedded: FetchEmbedded

export function connectEmbedded(fetch: FetchEmbedded): void {
  fetchEmbedded = fetch
}

interface Subject extends Partial<FlowStep> {
  pageDataType?: PageDataType
  customData?: object
  /** The embedded view calls this with the record that it has loaded. */
  onKwCustomRepairData?: (answer: { data: BusinessRecord }) => void
}

export interface BuiltInDetail {
  application: BuiltInApplication
  embedded: Component
  inputs: Record<string, unknown>
}

/** What the common details page hands to an application's edit page. */
export interface RecordToEdit {
  isEdit: true
  ca_id: string
  app_id?: string
  editData?: BusinessRecord['data']
  /** The record's approval flow. */
  flow?: readonly FlowNode[]
  /** For a repaired clock-in: the time that was repaired. */
  date?: string
}

/** What an embedded view needs that loads the record itself. */
function inputsOf(
  { loadsBy }: BuiltInApplication,
  { run_flow_step_id, customData = {}, onKwCustomRepairData }: Subject,
) {
  if (loadsBy === 'record') return { mainData: customData, onKwCustomRepairData }
  return loadsBy === 'flow' ? { r_f_s_id: run_flow_step_id } : {}
}

export async function loadBuiltInDetail(subject: Subject): Promise<BuiltInDetail | undefined> {
  const application = BUILT_IN_APPLICATIONS.find(({ pageDataType }) => pageDataType === subject.pageDataType)
  if (!application?.pageDataType) return undefined
  const { default: embedded, fetchRecord } = await fetchEmbedded(application.pageDataType)
  const record = await fetchRecord?.(subject.run_flow_step_id ?? '')
  return { application, embedded, inputs: { ...inputsOf(application, subject), record } }
}

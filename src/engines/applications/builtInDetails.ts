// The parts with which built-in applications show their records on common pages. They live in the features, which no
// engine may import: `main.ts` provides them.
import type { Component, InjectionKey } from 'vue'
import type { BusinessRecord, FlowLogEntry, FlowNode, FlowStep } from '@/server'
import { BUILT_IN_APPLICATIONS, type BuiltInApplication } from './builtIn'

interface DetailFile {
  default: Component
  /** What the part shows as its `record`. It is asked for while the approval itself loads, and shows no failure. */
  fetchRecord?: (run_flow_step_id: string) => Promise<unknown>
}

/** Fetches the part of a `pageDataType`, if there is one. */
export type BuiltInDetails = (pageDataType: string) => Promise<DetailFile | undefined>

export const BUILT_IN_DETAILS: InjectionKey<BuiltInDetails> = Symbol('built-in details')

interface Subject extends Partial<FlowStep> {
  customData?: object
  /** Hears of the record that the part has loaded. */
  onKwCustomRepairData?: (answer: { data: BusinessRecord }) => void
}

export interface BuiltInDetail {
  application: BuiltInApplication
  /** None while the part does not exist. */
  part?: Component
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
export async function loadBuiltInDetail(
  fetchDetail: BuiltInDetails | undefined,
  { pageDataType = '', ...subject }: Subject & { pageDataType?: string },
): Promise<BuiltInDetail | undefined> {
  const application = BUILT_IN_APPLICATIONS.find((known) => known.pageDataType === pageDataType)
  if (!application) return undefined
  const file = await fetchDetail?.(pageDataType)
  const record = await file?.fetchRecord?.(subject.run_flow_step_id ?? '')
  return { application, part: file?.default, inputs: { ...inputsOf(application, subject), record } }
}

// Some applications show their records with a part of their own in place of a field list. Those parts live in
// their features, which no engine may import: `main.ts` provides them.
import type { Component, InjectionKey } from 'vue'
import type { BusinessRecord, FlowStep } from '@/server'

interface Subject extends Partial<FlowStep> {
  customData?: object
  /** Hears of the record that the part has loaded. */
  onKwCustomRepairData?: (answer: { data: BusinessRecord }) => void
}

const byRecord = ({ customData = {}, onKwCustomRepairData }: Subject) => ({
  mainData: customData,
  onKwCustomRepairData,
})
const byStep = ({ run_flow_step_id }: Subject) => ({ isModule: true, run_flow_step_id })

/** What each part gets. */
const INPUTS = {
  depositDe: byRecord,
  repairApproval: byRecord,
  projectincome: ({ run_flow_id, run_flow_step_id }: Subject) => ({
    isModule: true,
    r_f_id: run_flow_id,
    r_f_s_id: run_flow_step_id,
  }),
  budgetDetail: byStep,
  guaranteeHandleDetail: byStep,
  businessPlanDetail: byStep,
}

export type PageDataType = keyof typeof INPUTS

export type BuiltInDetails = Partial<Record<PageDataType, () => Promise<{ default: Component }>>>

export const BUILT_IN_DETAILS: InjectionKey<BuiltInDetails> = Symbol('built-in details')

export interface BuiltInDetail {
  /** None while the part does not exist. */
  part?: Component
  inputs: Record<string, unknown>
}

/** Fetches the part for a `pageDataType`. An ordinary application has none of the known types, and gets nothing. */
export async function loadBuiltInDetail(
  details: BuiltInDetails,
  { pageDataType = '', ...subject }: Subject & { pageDataType?: string },
): Promise<BuiltInDetail | undefined> {
  if (!Object.hasOwn(INPUTS, pageDataType)) return undefined
  const type = pageDataType as PageDataType
  return { part: (await details[type]?.())?.default, inputs: INPUTS[type](subject) }
}

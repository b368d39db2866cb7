// A project's budget, contracts and payments side by side. Amounts are numbers or decimal texts, and may be missing.
import type { Amount } from '@/lib'
import type { RecordValues } from './forms'

/** Sub-contracts, labour, material, and indirect costs, which have no contracts. */
export type CostGroup = 'sub' | 'labor' | 'material' | 'other'

export interface MonitoredProject {
  xiangmumingcheng: string
  hetongmingcheng: string
  project_sn: string
  hetongjine: string
  jishuifangshi: string
  yusuanjine: string
}

/** One cost subject. */
export interface MonitoredCost {
  kemu?: string
  xiaoji?: Amount
  /** In percent of the contract with the client. */
  zhanhetongbili?: Amount
  contract_money?: Amount
  pay_money?: Amount
}

/** By how many percent contracts may exceed the budget, and payments the contracts (or the budget, without contracts). */
export interface Tolerances {
  contract_money?: Amount
  pay_money?: Amount
}

export interface MonitoredFigures extends Partial<Record<CostGroup, MonitoredCost[]>> {
  common?: RecordValues
  descript?: Partial<Record<CostGroup, Partial<Record<string, string>>>>
  config?: Partial<Record<CostGroup, Tolerances>>
}

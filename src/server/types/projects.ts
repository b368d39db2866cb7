// Projects, their figures, and the records behind these. Amounts are in yuan, as decimal texts.
import type { Amount } from '@/lib'
import type { Flag } from './common'
import type { FormFile } from './forms'

export type ProjectTabKey = 'survey' | 'cost' | 'fund' | 'contract' | 'material' | 'labor' | 'sub' | 'invoice'

/** A tab of the overview that the user may open. */
export interface ProjectTabGrant {
  key: ProjectTabKey
  title: string
}

/** The name of a person or a role under its id. */
type VisibleEntry = Record<string, string>

/** The pages keep its order. */
export type VisibleList = VisibleEntry[]

interface ProjectVisibility {
  visible_person: VisibleEntry[]
  visible_role: VisibleEntry[]
}

/** Who may see what of a company's projects. */
export interface ProjectAuthority {
  tab: (ProjectVisibility & { authority_type: ProjectTabKey; visible_project: VisibleEntry[] })[]
  /** The app shows only the type "all", which also a missing type stands for. Other types are saved unchanged. */
  project: (ProjectVisibility & { project_type?: string })[]
}

/** A `ProjectAuthority` in `content`, with what an administrator needs to change it. */
export interface ProjectAuthorityForm {
  /** Explanations. */
  describe?: { project?: string; tab?: string }
  /** The tabs that can be configured. */
  config: ProjectTabGrant[]
  content?: Partial<ProjectAuthority>
}

export interface ProjectRecord {
  /** The lines of its card, by the `sign`s of the list's `option`. */
  [sign: string]: unknown
  project_sn: string
  project_name: string
  example?: Flag
  /** The sum of all contracts with the client. `yuanhetongjine` is that of the original contract alone. */
  hetongzongjine?: Amount
  yuanhetongjine?: Amount
  /** What the contracts with partners cost. */
  chengbenhetong?: Amount
  leijiwanchengchanzhi?: Amount
  /** In percent. */
  schedule_rate?: Amount
}

export interface ProjectFilter {
  /** 1: the finished ones. */
  finish: 0 | 1
  /** The labels of building types. */
  jianzhuleixing?: string[]
  jianshedanwei?: string
  xiangmuguishu?: string
  project_name?: string
  /** When the contract was signed: days, as YYYY-MM-DD. */
  start_time?: string
  end_time?: string
}

export interface ProjectCardLine {
  sign: string
  title: string
  type: 'area' | 'money' | 'text'
  /** Takes the whole width. */
  line?: Flag
}

export interface ProjectCatalog {
  total?: { total_contract?: Amount; total_finish?: Amount }
  content?: { list: ProjectRecord[]; last_page: number }
  config?: { build_type?: { id: string; dict_label: string }[]; option?: ProjectCardLine[] }
}

export interface ProjectQuery {
  project_sn: string
}

export interface Trend {
  xAxis?: string[]
  series?: TrendSeries[]
}

interface TrendSeries {
  name?: string
  type?: 'line' | 'bar'
  data?: Amount[]
}

/** Explanations, by the key of what they explain. `head` explains the first section of a tab. */
export type Descriptions = Partial<Record<string, string>>

/** Two counts that are joined by "/": what is still open, and all. */
export type OpenOfAll = `${number}/${number}`

export interface ProjectSurvey {
  xiangmuguishu?: string
  project_num?: number
  team_num?: number
  project_datum?: number
  jianzhuleixing?: string
  project_safety?: OpenOfAll
  project_quality?: OpenOfAll
  project_complain?: OpenOfAll
  project_visa?: number
  start_num?: number
  reward_num?: number
  kaigongriqi?: string
  jungongriqi?: string
  contract_time?: number
  actual_start_date?: string
  actual_end_date?: string
  construction_days?: number
  finish_status?: number | string
  /** In days. */
  delay?: number
  describe?: Descriptions
  echart?: { month_rate?: Amount; total_rate?: Amount; progress_trend?: Trend }
  /** Its amounts are in 万元. */
  output?: {
    echart?: Trend
    outputA?: Amount
    outputB?: Amount
    outputRateA?: Amount
    outputRateB?: Amount
    remind?: string
  }
}

export interface ProjectCost {
  echart?: Trend
  budget_cost?: Amount
  budget_profit_rate?: Amount
  cost_warn_red?: Amount
  actual_cost?: Amount
  dynamic_profit_rate?: Amount
  describe?: Descriptions
}

export interface ProjectFund {
  echart?: Trend
  plan_total_receipt?: Amount
  total_receipt?: Amount
  plan_total_pay?: Amount
  total_pay?: Amount
  /** The planned balance. */
  total_balance?: Amount
  /** The actual balance. */
  balance?: Amount
  describe?: Descriptions
}

export interface FundFigures {
  receipt?: Amount
  pay?: Amount
  balance?: Amount
}

export interface MonthFund {
  plan?: FundFigures
  actual?: FundFigures
}

/** A record's key, as lists send it. */
export interface RecordPlace {
  id: string
  ca_id: string
}

export interface ProjectOperation {
  echart?: Trend
  describe?: Descriptions
  data?: {
    contract_money?: Amount
    visa_money?: Amount
    total_contract_money?: Amount
    finish_output?: Amount
    schedule_rate?: Amount
    finish_output_rate?: Amount
    /** The contract itself. */
    contract?: RecordPlace
  }
}

interface PartnerOverview {
  progress_trend?: Trend & { title?: string }
  describe?: Descriptions
}

interface PartnerSums {
  contract_money?: Amount
  pay_money?: Amount
  pay_rate?: Amount
}

export interface MaterialOverview extends PartnerOverview {
  material?: Amount
  supplement?: Amount
  sporadic?: Amount
  total_data?: PartnerSums & { storage_money?: Amount; money?: Amount }
}

export interface LaborOverview extends Omit<MaterialOverview, 'material'> {
  labour?: Amount
}

export interface SubOverview extends PartnerOverview {
  total_data?: PartnerSums & {
    old_contract_money?: Amount
    bc_contract_money?: Amount
    output?: Amount
    invoice?: Amount
  }
}

/** What one supplier, team or sub-contractor has signed, done, been paid and invoiced. */
export interface PartnerTotals {
  supplier?: string
  banzu?: string
  fenbaoshang?: string
  hetongjine?: Amount
  rukujine?: Amount
  heliangjine?: Amount
  output?: Amount
  jiesuanjine?: Amount
  fukuanjine?: Amount
  shoupiaojine?: Amount
  weifujine?: Amount
  /** The numbers of its contracts. */
  hetongbianhao?: string[]
}

/** Which of a partner's amounts: contracts, measured work, shipments, settlements, payments, invoices, output. */
export type PartnerAmountType = 'ht' | 'hl' | 'rk' | 'js' | 'yf' | 'sp' | 'cz'

export interface PartnerRecordsQuery extends ProjectQuery {
  type: PartnerAmountType
  supplier?: string
  banzu?: string
  fenbaoshang?: string
  /** A list as JSON text, with "sp" only. */
  hetongbianhao?: string
}

/** A record behind a figure, with the values that its application gave it. */
export interface ProjectListRow extends RecordPlace {
  [sign: string]: unknown
  /** Set once the fault that was found has been put right. */
  data_id?: string
}

export interface ProjectDocument extends RecordPlace {
  ziliaoleixing?: string
  wenjianshuoming?: string
  yijiaoren?: string
  yijiaoriqi?: string
  yijiaowenjian?: FormFile[]
}

export interface ProjectRecordsQuery extends ProjectQuery {
  page: number
  page_size: number
  keyword: string
}

/** Some lists come complete, as an array without a total. */
export type ProjectRows<Row = ProjectListRow> = Row[] | { list: Row[]; total: number }

export type InvoiceSign = 'material' | 'labor' | 'sub' | 'other'

interface InvoiceSums {
  money?: Amount
  tax?: Amount
}

export interface InvoiceOverview {
  pie?: { series?: { name: string; value: Amount }[] }[]
  list?: {
    income?: InvoiceSums & { detail?: Partial<Record<InvoiceSign, InvoiceSums & { num?: number }>> }
    output?: InvoiceSums & { num?: number }
  }
}

export interface InvoiceRowsQuery extends ProjectQuery {
  page: number
  keyword: string
}

export interface InvoiceRows {
  data: ProjectListRow[]
  last_page: number | string
}

export interface FundDetail {
  receipt?: ProjectListRow[]
  pay?: ProjectListRow[]
  lx_labor?: ProjectListRow[]
  lx_material?: ProjectListRow[]
}

export interface CostDetail {
  echart?: Trend
  /** Three lists side by side: the rows' names, this month's cost and that of all months. */
  month?: { key?: string[]; value?: Amount[]; total?: Amount[] }
  describe?: { trend?: string; data?: string }
}

export interface WorkerOverview {
  labor_num?: number
  labor_team_num?: number
  user_num?: number
  list_group?: { labor_type: string; type_num: number }[]
  progress_trend?: Trend & { title?: string }
}

export interface ProjectTotalsQuery extends ProjectFilter {
  type?: '' | 'month' | 'depart'
  year?: string
}

export interface ProjectTotalsData {
  line?: Trend
  pie?: { series?: { name: string; value: Amount }[]; total?: Amount }
  month?: { title?: string } & Trend
  depart?: { title?: string; yAxis?: string[]; series?: TrendSeries[] }
}

// The fields of the server's built-in applications that get a rule of their own.

/** By `id`: the expense claim, whose cards depend on its project. */
export const FIELD_ID = {
  project: 'od9vXOlZqNG',
  payType: 'nGEQOaYpry6',
  payee: 'nGF1RPTg2l0',
  costSubject: 'oba5VgtHHIz',
} as const

export const FIELD_SIGN = {
  projectNumber: 'project_sn',
  projectName: 'source_prj_name',
  /** A flow condition that no field holds: the user who starts the flow, since their department counts. */
  starter: 'origin_dept',
  bankAccount: 'yinhangzhanghao',
  bondRatio: 'bzjbl',
  contractAmount: 'hetongjine',
  contractShare: 'zhanhetongbili',
  subtotal: 'xiaoji',
  datePlan: 'datePlan',
  departmentPlan: 'departmentPlan',
} as const

/** The columns of a payee that name its cost subjects. */
export const COST_SUBJECT_KEYS = ['purchase_type', 'construction_type']

/** The columns of a new suggestion that are chosen from a dictionary. */
export const DICTIONARY_COLUMNS = ['team_type', 'purchase_type']

/** The Think fields whose drawer marks and tests each input. */
export const STRICT_TITLES = ['供应商', '班组名称', '劳务公司']

/** Not everything is taxed, so 0 counts as a value for these. */
export const TAX_TITLES = ['税率', '税额']

export const PROJECT_ROLE_KEY = 'xiangmujiaose'
export const PROJECT_SOURCE = 'project_data'
/** A pick from these sources also sets the project, by which a flow finds its people. */
export const SOURCES_WITH_PROJECT = [PROJECT_SOURCE, 'guarantee_apply']
export const BUDGET_CHANGE = 'yusuanbiangeng'

import { ask, change, get, write } from '../bindings'
import type {
  ConstructionPart,
  CostDetail,
  FundDetail,
  ImportBatch,
  ImportOffers,
  LaborOverview,
  ListedMember,
  MaterialOverview,
  MonthStatistics,
  PageQuery,
  PartFilterData,
  PartForm,
  PartSearch,
  PartTreeNode,
  ProgressLogKey,
  ProgressReport,
  ProjectCatalog,
  ProjectCost,
  ProjectFilter,
  ProjectFund,
  ProjectMember,
  ProjectOperation,
  ProjectQuery,
  ProjectSurvey,
  ProjectTotalsData,
  ProjectTotalsQuery,
  StaffQuery,
  SubItemForm,
  SubItemList,
  SubOverview,
  TotalStatistics,
  WorkerOverview,
} from '../types'

/** Projects: overview, staff and progress. */
export const projectApi = {
  // Project list and overview. These pages show by themselves that they load, and need no mask.
  api_project_catalog_list: get<ProjectFilter & { page: number }, ProjectCatalog>('/api/project_catalog/list'),
  api_project_catalog_contract: get<ProjectTotalsQuery, ProjectTotalsData>('/api/project_catalog/contract'),
  api_project_catalog_output: get<ProjectTotalsQuery, ProjectTotalsData>('/api/project_catalog/output'),
  api_project_overview_index: get<ProjectQuery, ProjectSurvey>('/api/project_overview/index'),
  api_project_cost_index: get<ProjectQuery, ProjectCost>('/api/project_cost/index'),
  api_project_cost_labor: get<ProjectQuery, CostDetail>('/api/project_cost/labor'),
  api_project_cost_material: get<ProjectQuery, CostDetail>('/api/project_cost/material'),
  api_project_cost_sub: get<ProjectQuery, CostDetail>('/api/project_cost/sub'),
  api_project_cost_indirect: get<ProjectQuery, CostDetail>('/api/project_cost/indirect'),
  api_project_fund_index: get<ProjectQuery, ProjectFund>('/api/project_fund/index'),
  api_project_fund_detail: get<ProjectQuery, FundDetail>('/api/project_fund/detail'),
  api_project_fund_plan: get<ProjectQuery, FundDetail>('/api/project_fund/plan'),
  api_project_operate_index: get<ProjectQuery, ProjectOperation>('/api/project_operate/index'),
  api_labor_index: get<ProjectQuery, LaborOverview>('/api/labor/index'),
  api_labor_sub_index: get<ProjectQuery, SubOverview>('/api/labor_sub/index'),
  api_labor_user_index: get<ProjectQuery, WorkerOverview>('/api/labor_user/index'),
  api_material_index: get<ProjectQuery, MaterialOverview>('/api/material/index'),
  api_duty_main_index: get('/api/duty_main/index'),

  // Project staff
  api_project_user_index: get<StaffQuery, ListedMember[]>('/api/project_user/index', 'loading'),
  api_project_user_info: get<{ id: string }, ProjectMember>('/api/project_user/info', 'loading'),
  api_project_user_store: write<ProjectMember>('/api/project_user/store', 'loading', 'restoast'),
  api_project_user_del: change<{ id: string }>('/api/project_user/del', 'loading', 'restoast'),

  // Construction progress and its import
  /** For a project without parts, the server answers with an empty list. */
  api_progress_search_bar_data: get<ProjectQuery, PartFilterData | []>('/api/project_progress/search_home'),
  api_get_data_by_condition: get<ProjectQuery & { search: PartSearch }, ConstructionPart[]>('/api/project_progress/list_home', 'loading'),
  /** `detail_id` is the sub-item that is being edited. */
  api_get_all_part_data: get<ProjectQuery & { detail_id?: string }, PartTreeNode[]>('/api/project_progress/area_list', 'loading'),
  api_progress_area: get<ProjectQuery & PageQuery & { area_id: string; main: 1 }, SubItemList>('/api/project_progress/area', 'loading'),
  api_progress_store_area: write<PartForm>('/api/project_progress/store_area', 'loading'),
  api_progress_del_area: change<ProjectQuery & { id: string }>('/api/project_progress/del_area', 'loading'),
  api_progress_store_sub_add: write<SubItemForm>('/api/project_progress/add_child', 'loading', 'restoast'),
  /** The answer names the report's entry in the log, which `postProjectStoreLog` then fills. */
  api_progress_store_sub: write<ProgressReport, ProgressLogKey>('/api/project_progress/report_child', 'loading', 'restoast'),
  api_progress_del_sub: change<ProjectQuery & { area_id: string; id: string }>('/api/project_progress/del_child', 'loading'),
  api_progress_statistics: get<ProjectQuery & { month: string; view_progress: 1 }, MonthStatistics>('/api/project_progress/statistics'),
  api_progress_total: get<ProjectQuery, TotalStatistics>('/api/project_progress/total'),
  getTemplate: get<ProjectQuery, ImportOffers>('/api/project_progress/template', 'loading', 'noErrTip'),
  /** After a failure, all batches are sent again. The first batch replaces whatever has arrived before. */
  updateProjectProgressData: ask<ImportBatch>('/api/project_progress/import', 'noErrTip'),
}

import { get } from '../bindings'
import type {
  MonthFund,
  PartnerRecordsQuery,
  PartnerTotals,
  ProjectDocument,
  ProjectListRow,
  ProjectQuery,
  ProjectRecordsQuery,
  ProjectRows,
  ProjectTabGrant,
} from '../types'

type DocumentsQuery = ProjectRecordsQuery & { ziliaoleixing?: string[] }
type PartnerRecords = { list: ProjectListRow[]; last_page: number }

/** The lists and statistics behind a project's overview. Where a page shows that it loads, no mask covers it. */
export const projectDetailApi = {
  getAuthorityTab: get<ProjectQuery, ProjectTabGrant[]>('/api/project_authority/tab', 'loading'),
  api_getPrjMonthFund: get<ProjectQuery & { month: string }, MonthFund>('/api/project_fund/month_list', 'loading'),
  api_project_operate_detail: get<ProjectRecordsQuery, ProjectRows>('/api/project_operate/detail'),
  api_project_operate_production: get<ProjectQuery & { searchVal: '' }, ProjectListRow[]>('/api/project_operate/production'),
  api_project_overview_datum: get<DocumentsQuery, ProjectRows<ProjectDocument>>('/api/project_overview/datum'),
  api_project_overview_safety: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/safety'),
  api_project_overview_quality: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/quality'),
  api_project_overview_start: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/start'),
  api_project_overview_reward: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/reward'),
  api_project_overview_complain: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/complain'),
  api_material_lists: get<ProjectRecordsQuery, ProjectRows>('/api/material/lists'),
  api_material_supplementLists: get<ProjectRecordsQuery, ProjectRows>('/api/material/supplementLists'),
  api_material_sporadicLists: get<ProjectRecordsQuery, ProjectRows>('/api/material/sporadicLists'),
  api_labor_lists: get<ProjectRecordsQuery, ProjectRows>('/api/labor/lists'),
  api_labor_supplementLists: get<ProjectRecordsQuery, ProjectRows>('/api/labor/supplementLists'),
  api_labor_sporadicLists: get<ProjectRecordsQuery, ProjectRows>('/api/labor/sporadicLists'),
  api_labor_sub_lists: get<ProjectRecordsQuery, ProjectRows>('/api/labor_sub/lists'),
  api_labor_sub_supplementLists: get<ProjectRecordsQuery, ProjectRows>('/api/labor_sub/supplementLists'),
  getMaterialStatisticsData: get<ProjectQuery, PartnerTotals[]>('/api/material/info'),
  getLaborStatisticsData: get<ProjectQuery, PartnerTotals[]>('/api/labor/info'),
  getSubStatisticsData: get<ProjectQuery, PartnerTotals[]>('/api/labor_sub/info'),
  getMaterialStatisticsThrough: get<PartnerRecordsQuery & { page: number }, PartnerRecords>('/api/material/through'),
  getLaborStatisticsThrough: get<PartnerRecordsQuery & { page: number }, PartnerRecords>('/api/labor/through'),
  getSubStatisticsThrough: get<PartnerRecordsQuery & { page: number }, PartnerRecords>('/api/labor_sub/through'),
}

import { get } from '../bindings'
import type { MonthFund, PartnerRecordsQuery, PartnerTotals, ProjectDocument, ProjectListRow } from '../types'
import type { ProjectQuery, ProjectRecordsQuery, ProjectRows, ProjectTabGrant } from '../types'

type DocumentsQuery = ProjectRecordsQuery & { ziliaoleixing?: string[] }
type PartnerRecords = { list: ProjectListRow[]; last_page: number }

/** The lists and statistics behind a project's overview. */
export const projectDetailApi = {
  getAuthorityTab: get<ProjectQuery, ProjectTabGrant[]>('/api/project_authority/tab', 'loading'),
  api_getPrjMonthFund: get<ProjectQuery & { month: string }, MonthFund>('/api/project_fund/month_list', 'loading'),
  api_project_operate_detail: get<ProjectRecordsQuery, ProjectRows>('/api/project_operate/detail', 'loading'),
  api_project_operate_production: get<ProjectQuery & { searchVal: '' }, ProjectListRow[]>('/api/project_operate/production', 'loading'),
  api_project_overview_datum: get<DocumentsQuery, ProjectRows<ProjectDocument>>('/api/project_overview/datum', 'loading'),
  api_project_overview_safety: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/safety', 'loading'),
  api_project_overview_quality: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/quality', 'loading'),
  api_project_overview_start: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/start', 'loading'),
  api_project_overview_reward: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/reward', 'loading'),
  api_project_overview_complain: get<ProjectRecordsQuery, ProjectRows>('/api/project_overview/complain', 'loading'),
  api_material_lists: get<ProjectRecordsQuery, ProjectRows>('/api/material/lists', 'loading'),
  api_material_supplementLists: get<ProjectRecordsQuery, ProjectRows>('/api/material/supplementLists', 'loading'),
  api_material_sporadicLists: get<ProjectRecordsQuery, ProjectRows>('/api/material/sporadicLists', 'loading'),
  api_labor_lists: get<ProjectRecordsQuery, ProjectRows>('/api/labor/lists', 'loading'),
  api_labor_supplementLists: get<ProjectRecordsQuery, ProjectRows>('/api/labor/supplementLists', 'loading'),
  api_labor_sporadicLists: get<ProjectRecordsQuery, ProjectRows>('/api/labor/sporadicLists', 'loading'),
  api_labor_sub_lists: get<ProjectRecordsQuery, ProjectRows>('/api/labor_sub/lists', 'loading'),
  api_labor_sub_supplementLists: get<ProjectRecordsQuery, ProjectRows>('/api/labor_sub/supplementLists', 'loading'),
  getMaterialStatisticsData: get<ProjectQuery, PartnerTotals[]>('/api/material/info', 'loading'),
  getLaborStatisticsData: get<ProjectQuery, PartnerTotals[]>('/api/labor/info', 'loading'),
  getSubStatisticsData: get<ProjectQuery, PartnerTotals[]>('/api/labor_sub/info', 'loading'),
  getMaterialStatisticsThrough: get<PartnerRecordsQuery & { page: number }, PartnerRecords>('/api/material/through', 'loading'),
  getLaborStatisticsThrough: get<PartnerRecordsQuery & { page: number }, PartnerRecords>('/api/labor/through', 'loading'),
  getSubStatisticsThrough: get<PartnerRecordsQuery & { page: number }, PartnerRecords>('/api/labor_sub/through', 'loading'),
}

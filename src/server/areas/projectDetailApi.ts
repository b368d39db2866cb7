import { get } from '../bindings'

/** The lists and statistics behind a project's overview. */
export const projectDetailApi = {
  getAuthorityTab: get('/api/project_authority/tab', 'loading'),
  api_getPrjMonthFund: get('/api/project_fund/month_list', 'loading'),
  api_project_operate_detail: get('/api/project_operate/detail', 'loading'),
  api_project_operate_production: get('/api/project_operate/production', 'loading'),
  api_project_overview_datum: get('/api/project_overview/datum', 'loading'),
  api_project_overview_safety: get('/api/project_overview/safety', 'loading'),
  api_project_overview_quality: get('/api/project_overview/quality', 'loading'),
  api_project_overview_start: get('/api/project_overview/start', 'loading'),
  api_project_overview_reward: get('/api/project_overview/reward', 'loading'),
  api_project_overview_complain: get('/api/project_overview/complain', 'loading'),
  api_material_lists: get('/api/material/lists', 'loading'),
  api_material_supplementLists: get('/api/material/supplementLists', 'loading'),
  api_material_sporadicLists: get('/api/material/sporadicLists', 'loading'),
  api_labor_lists: get('/api/labor/lists', 'loading'),
  api_labor_supplementLists: get('/api/labor/supplementLists', 'loading'),
  api_labor_sporadicLists: get('/api/labor/sporadicLists', 'loading'),
  api_labor_sub_lists: get('/api/labor_sub/lists', 'loading'),
  api_labor_sub_supplementLists: get('/api/labor_sub/supplementLists', 'loading'),
  getMaterialStatisticsData: get('/api/material/info', 'loading'),
  getLaborStatisticsData: get('/api/labor/info', 'loading'),
  getSubStatisticsData: get('/api/labor_sub/info', 'loading'),
  getMaterialStatisticsThrough: get('/api/material/through', 'loading'),
  getLaborStatisticsThrough: get('/api/labor/through', 'loading'),
  getSubStatisticsThrough: get('/api/labor_sub/through', 'loading'),
}

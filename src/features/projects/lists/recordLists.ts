import { projectDetailApi, type ProjectRows } from '@/server'

export const PAGE_SIZE = 15

/** The lists that a figure can open. Documents are not among them: they have a list of their own. */
export type RecordListName =
  | 'api_project_operate_detail'
  | 'api_project_overview_safety'
  | 'api_project_overview_quality'
  | 'api_project_overview_start'
  | 'api_project_overview_reward'
  | 'api_project_overview_complain'
  | 'api_material_lists'
  | 'api_material_supplementLists'
  | 'api_material_sporadicLists'
  | 'api_labor_lists'
  | 'api_labor_supplementLists'
  | 'api_labor_sporadicLists'
  | 'api_labor_sub_lists'
  | 'api_labor_sub_supplementLists'

export const PARTNER_LISTS = {
  cl: projectDetailApi.getMaterialStatisticsThrough,
  lw: projectDetailApi.getLaborStatisticsThrough,
  fb: projectDetailApi.getSubStatisticsThrough,
}

/** If the server sends only an array, that is the whole list. */
export async function onePage<Row>(request: Promise<{ data: ProjectRows<Row> }>) {
  const { data } = await request
  return { data: Array.isArray(data) ? { list: data, total: data.length } : data }
}

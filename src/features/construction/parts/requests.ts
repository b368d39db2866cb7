import { projectApi } from '@/server'

/** What a project's parts can be found by. Without parts, there are no buildings. */
export async function fetchFilters(project_sn: string) {
  const { data } = await projectApi.api_progress_search_bar_data({ project_sn })
  const { area_position: buildings = [], area_type = [], template } = Array.isArray(data) ? {} : data
  const types = area_type.flatMap((type) => type || [])
  return { buildings, types, templateType: template?.type ?? 'custom' }
}

export type PartFilters = Awaited<ReturnType<typeof fetchFilters>>

/** All works of a part, which has fewer than 100. Where the part is gone, the server refuses. */
export async function fetchWorks(project_sn: string, area_id: string) {
  const wanted = { project_sn, area_id, page: 1, page_size: 100, main: 1 } as const
  return (await projectApi.api_progress_area(wanted)).data.list
}

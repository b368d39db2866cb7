import { projectApi } from '@/server'

/** What a project's parts can be found by. Where a project has no parts, the server gives an empty list. */
export async function fetchFilters(project_sn: string) {
  const { data } = await projectApi.api_progress_search_bar_data({ project_sn })
  const hasParts = !Array.isArray(data)
  const { area_position: buildings = [], area_type = [], template } = hasParts ? data : {}
  const types = area_type.flatMap((type) => type || [])
  // A type that the server writes as null is an empty text here.
  return { hasParts, buildings, types, templateType: template?.type || 'custom' }
}

export type PartFilters = Awaited<ReturnType<typeof fetchFilters>>

/** All works of a part, which has fewer than 100. Where the part is gone, the server refuses. */
export async function fetchWorks(project_sn: string, area_id: string) {
  const wanted = { project_sn, area_id, page: 1, page_size: 100, main: 1 } as const
  return (await projectApi.api_progress_area(wanted)).data.list
}

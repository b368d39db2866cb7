import { projectApi } from '@/server'

/** All works of a part, which has fewer than 100. Where the part is gone, the server refuses. */
export async function fetchWorks(project_sn: string, area_id: string) {
  const wanted = { project_sn, area_id, page: 1, page_size: 100, main: 1 } as const
  return (await projectApi.api_progress_area(wanted)).data.list
}

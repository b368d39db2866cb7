import { projectApi } from '@/server'

/** A part with all its works. Where it is gone, the server refuses. */
export async function fetchPart(project_sn: string, area_id: string) {
  const wanted = { project_sn, area_id, page: 1, page_size: 100, main: 1 } as const
  return (await projectApi.api_progress_area(wanted)).data
}

import { projectApi } from '@/server'

/** A part with all its works. Where it is gone, the server refuses. */
export async function fetchPart(project_sn: string, area_id: string) {
  const fetchPage = async (page: number) =>
    (await projectApi.api_progress_area({ project_sn, area_id, page, page_size: 1000, main: 1 })).data
  const part = await fetchPage(1)
  // The server may give fewer works at once than it was asked for.
  for (let page = 2; page <= part.last_page; page++) part.list.push(...(await fetchPage(page)).list)
  return part
}

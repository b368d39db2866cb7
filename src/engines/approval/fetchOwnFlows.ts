import { mineApi, type Caller } from '@/server'

const STARTED = { tab_type: 'flow_type', tab_value: 1 }

/**
 * The flows that the user has begun. Only those above the last `known` one can be new. Those below it are older, and have moved
 * up from the next page since another record was deleted.
 */
export async function fetchOwnFlows(
  { company_id, uid }: Caller,
  known: readonly string[] = [],
): Promise<{ id: string; recordId: string; title: string }[]> {
  const query = { company_id, uid, param: JSON.stringify(STARTED), page: 1 }
  const { list, page_size } = (await mineApi.api_myFlow_flow(query)).data
  // Records of two applications may have the same id, but no two flows.
  const flows = list.map(({ run_flow_id: id = '', skip_id: recordId = '', title = '' }) => ({
    id,
    recordId,
    title,
  }))
  // Later flows have higher ids. Unless the newest come first, a new one may stand on any page.
  const isNewestFirst = Number(flows[0]?.id) > Number(flows.at(-1)?.id)
  if (!isNewestFirst && list.length >= Number(page_size)) throw new Error('The newest flows are elsewhere')
  if (!isNewestFirst) return flows
  const last = flows.map(({ id }) => known.includes(id)).lastIndexOf(true)
  return last < 0 ? flows : flows.slice(0, last)
}

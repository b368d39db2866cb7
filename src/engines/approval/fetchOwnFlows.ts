import { mineApi, type Caller } from '@/server'

const STARTED = { tab_type: 'flow_type', tab_value: 1 }

/**
 * The records whose flows the user has begun, the newest first. Only those above the last `known` record can be new. Those
 * below it are older, and have moved up from the next page since another record was deleted.
 */
export async function fetchOwnFlows(
  { company_id, uid }: Caller,
  known: readonly string[] = [],
): Promise<{ id: string; title: string }[]> {
  const query = { company_id, uid, param: JSON.stringify(STARTED), page: 1 }
  const { list } = (await mineApi.api_myFlow_flow(query)).data
  const flows = list.map(({ skip_id = '', title = '' }) => ({ id: skip_id, title }))
  const last = flows.map(({ id }) => known.includes(id)).lastIndexOf(true)
  return last < 0 ? flows : flows.slice(0, last)
}

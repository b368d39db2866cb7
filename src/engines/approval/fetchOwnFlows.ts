import { mineApi, type Caller } from '@/server'

const STARTED = { tab_type: 'flow_type', tab_value: 1 }

/**
 * The records whose flows the user has begun, the newest first. What they are sending will be among them, above those that
 * are `known`: below these, older ones come up from the next page when one is deleted.
 */
export async function fetchOwnFlows(
  { company_id, uid }: Caller,
  known: readonly string[] = [],
): Promise<{ id: string; title: string }[]> {
  const query = { company_id, uid, param: JSON.stringify(STARTED), page: 1 }
  const { list } = (await mineApi.api_myFlow_flow(query)).data
  const flows = (list ?? []).map(({ skip_id = '', title = '' }) => ({ id: skip_id, title }))
  const last = flows.map(({ id }) => known.includes(id)).lastIndexOf(true)
  return last < 0 ? flows : flows.slice(0, last)
}

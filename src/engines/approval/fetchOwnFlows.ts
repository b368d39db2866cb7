import { mineApi, type Caller } from '@/server'

const STARTED = { tab_type: 'flow_type', tab_value: 1 }

/** The records whose flows the user has begun, the newest first. What they are sending will be among them. */
export async function fetchOwnFlows({ company_id, uid }: Caller): Promise<{ id: string; title: string }[]> {
  const query = { company_id, uid, param: JSON.stringify(STARTED), page: 1 }
  const { list } = (await mineApi.api_myFlow_flow(query)).data
  return (list ?? []).map(({ skip_id = '', title = '' }) => ({ id: skip_id, title }))
}

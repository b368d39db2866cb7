import { mineApi, type Caller } from '@/server'
import { inBackground } from '@/shell'

const STARTED = { tab_type: 'flow_type', tab_value: 1 }

/** The last flows that the user has begun. */
export async function fetchOwnFlows({
  company_id,
  uid,
}: Caller): Promise<{ id: string; recordId: string }[]> {
  const query = { company_id, uid, param: JSON.stringify(STARTED), page: 1 }
  const { list, page_size } = (await mineApi.api_myFlow_flow(query)).data
  // Records of two applications may have the same id, but no two flows.
  const flows = list.map(({ run_flow_id: id = '', skip_id: recordId = '' }) => ({ id, recordId }))
  // Later flows have higher ids. Unless the newest come first, a new one may stand on any page.
  const isNewestFirst = Number(flows[0]?.id) > Number(flows.at(-1)?.id)
  if (!isNewestFirst && list.length >= Number(page_size)) throw new Error('The newest flows are elsewhere')
  return flows
}

/**
 * Call this when a new record begins. It asks for the flows at once, so that the save need not wait for them. Gives the
 * `fetchAlike` of this record: the first call takes that answer, and the later ones ask again.
 */
export function askOwnFlows(caller: Caller): () => ReturnType<typeof fetchOwnFlows> {
  const ask = () => inBackground(() => fetchOwnFlows(caller))
  let ahead: ReturnType<typeof ask> | undefined = ask()
  ahead.catch(() => undefined)
  return () => {
    const asked = ahead
    ahead = undefined
    return asked?.catch(ask) ?? ask()
  }
}

import type { FlowList, FlowListQuery } from '@/server'
import { useMineStore } from '@/store'
import type { FetchPage } from '@/widgets'

/** For the lists that take their question as JSON, and end with a page that is not of the server's own size. */
export function fetchFlowPage<Item>(
  ask: (query: FlowListQuery) => Promise<{ data: FlowList<Item> | null }>,
  getParam: () => object,
): FetchPage<Item> {
  const { caller } = useMineStore()
  return async (page) => {
    const { data } = await ask({ ...caller, page, param: JSON.stringify(getParam()) })
    const list = data?.list ?? []
    return { data: { list, last_page: list.length === Number(data?.page_size) ? Infinity : page } }
  }
}

import type { Caller, FlowList, FlowListQuery } from '@/server'
import type { FetchPage } from '@/widgets'

/** For lists that take their filter as JSON. A page whose length is not the server's `page_size` is the last one. */
export function fetchFlowPage<Item>(
  caller: Caller,
  ask: (query: FlowListQuery) => Promise<{ data: FlowList<Item> | null }>,
  getParam: () => object,
): FetchPage<{ data: { list: Item[]; last_page: number } }> {
  return async (page) => {
    const { data } = await ask({ ...caller, page, param: JSON.stringify(getParam()) })
    const list = data?.list ?? []
    return { data: { list, last_page: list.length === Number(data?.page_size) ? Infinity : page } }
  }
}

import type { ListPage } from '@/server'
import { inBackground } from '@/shell'

/** Reads a whole list, since a server may put what is new on any page. */
export async function fetchAllRows<Row>(
  fetchPage: (page: number) => Promise<{ data: ListPage<Row> }>,
): Promise<Row[]> {
  const ask = (page: number) => inBackground(() => fetchPage(page))
  const first = await ask(1)
  const others = Array.from({ length: first.data.last_page - 1 }, (_, index) => ask(index + 2))
  return [first, ...(await Promise.all(others))].flatMap(({ data }) => data.list ?? [])
}

interface ListedPage<Row> {
  list?: readonly Row[]
  last_page?: number | string
}

/** Reads a list to its end, and tells whether no row `isMeant`. Proves that a deletion has arrived. */
export async function isOnNoPage<Row>(
  fetchPage: (page: number) => Promise<{ data: ListedPage<Row> }>,
  isMeant: (row: Row) => boolean,
): Promise<boolean> {
  for (let page = 1; ; page++) {
    const { list = [], last_page } = (await inBackground(() => fetchPage(page))).data
    if (list.some(isMeant)) return false
    if (list.length === 0 || page >= Number(last_page ?? Infinity)) return true
  }
}

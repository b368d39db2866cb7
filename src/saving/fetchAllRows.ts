import type { ListPage } from '@/server'
import { inBackground } from '@/shell'

/** Reads a whole list, since a server may put what is new on any page. */
export async function fetchAllRows<Row>(
  fetchPage: (page: number) => Promise<{ data: ListPage<Row> }>,
): Promise<Row[]> {
  const ask = (page: number) => inBackground(() => fetchPage(page))
  const first = await ask(1)
  const others = Array.from({ length: first.data.last_page - 1 }, (_, index) => ask(index + 2))
  return [first, ...(await Promise.all(others))].flatMap(({ data }) => data.list)
}

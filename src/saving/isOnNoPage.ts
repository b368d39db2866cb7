import { inBackground } from '@/shell'

interface ListedPage<Row> {
  list?: readonly Row[] | null
  last_page?: number | string | null
}

/** Reads a list to its end, and tells whether no row `isMeant`. Proves that a deletion has arrived. */
export async function isOnNoPage<Row>(
  fetchPage: (page: number) => Promise<{ data: ListedPage<Row> }>,
  isMeant: (row: Row) => boolean,
): Promise<boolean> {
  for (let page = 1; ; page++) {
    const { list, last_page } = (await inBackground(() => fetchPage(page))).data
    if (list?.some(isMeant)) return false
    if (!list?.length || page >= Number(last_page ?? Infinity)) return true
  }
}

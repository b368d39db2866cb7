import { inBackground } from '@/shell'

interface ListedPage<Row> {
  list?: readonly Row[]
  last_page?: number | string
}

type FetchPage<Row> = (page: number) => Promise<{ data: ListedPage<Row> }>

async function* rowsOf<Row>(fetchPage: FetchPage<Row>): AsyncGenerator<Row, void> {
  for (let page = 1; ; page++) {
    const { list = [], last_page } = (await inBackground(() => fetchPage(page))).data
    yield* list
    if (list.length === 0 || page >= Number(last_page ?? Infinity)) return
  }
}

/** Reads a list to its end, since a server may put what is new on any page. */
export async function fetchAllRows<Row>(fetchPage: FetchPage<Row>): Promise<Row[]> {
  const rows: Row[] = []
  for await (const row of rowsOf(fetchPage)) rows.push(row)
  return rows
}

/** Reads a list to its end, and tells whether no row `isMeant`. Proves that a deletion has arrived. */
export async function isOnNoPage<Row>(
  fetchPage: FetchPage<Row>,
  isMeant: (row: Row) => boolean,
): Promise<boolean> {
  for await (const row of rowsOf(fetchPage)) if (isMeant(row)) return false
  return true
}

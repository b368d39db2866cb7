import { computed } from 'vue'
import { isObject } from '@/lib'
import { isLost, isRefusal } from '@/server'
import { inBackground, isInBackground, withoutMask } from '@/shell'
import { useLoad } from '../states/useLoad'

interface PageFields {
  list?: readonly unknown[] | null
  data?: readonly unknown[] | null
  last_page?: number | string | null
  /** The number of all rows. It tells where the list ends if the answer has no `last_page`. */
  total?: number | null
}

/** The servers send rows bare, or under `list` or `data`. */
export interface PageAnswer {
  data: readonly unknown[] | PageFields | null
}

type ElementOf<Rows> = Rows extends readonly (infer Row)[] ? Row : never
type RowOfData<Data> = Data extends readonly unknown[]
  ? ElementOf<Data>
  : ElementOf<Data['list' & keyof Data] | Data['data' & keyof Data]>

export type RowOf<Answer extends PageAnswer> = RowOfData<Answer['data']>

/**
 * Pages count from 1. `last` is the last row of the previous page, for servers that go on from a record. Such a list can only
 * grow: a refresh asks for several pages at once.
 */
export type FetchPage<Answer extends PageAnswer> = (
  page: number,
  last: RowOf<Answer> | undefined,
) => Promise<Answer>

export interface PagedListOptions<Row> {
  /** For answers that name no end: a page with fewer rows is the last. */
  pageSize?: number
  /**
   * Tells rows apart, because rows that somebody adds push the others from page to page. By default, this is the `id`
   * together with the application. A row without an id always stays.
   */
  idOf?(row: Row): string | undefined
}

/** One after the other, the pages of a long list would take many seconds on a slow line. Other requests need room, too. */
const PAGES_AT_ONCE = 4

export type MoreState = 'idle' | 'loading' | 'failed' | 'refused' | 'noMore'

const fieldsOf = ({ data }: PageAnswer) => (Array.isArray(data) ? { list: data } : (data ?? {})) as PageFields

const ownId = (row: unknown) => (isObject(row) && row.id ? [row.ca_id, row.id].join(' ') : undefined)

/**
 * A list that grows page by page, for a `ListView`. It ends where the answer says so, else at an empty page. If somebody
 * removes a row meanwhile, the first of the next page moves up, and is missing until the next refresh. So refresh the list
 * after the user's own deletions.
 */
export function usePagedList<Answer extends PageAnswer>(
  fetchPage: FetchPage<Answer>,
  { pageSize = 1, ...options }: PagedListOptions<RowOf<Answer>> = {},
) {
  type Row = RowOf<Answer>
  interface Pages {
    rows: Row[]
    count: number
    /** Nothing follows. */
    isWhole: boolean
    /** To the last of them. */
    answer?: Answer['data']
  }

  /** The pages to be fetched. */
  let wanted = { first: 1, last: 1 }

  const idOf = (row: Row) => (options.idOf ? options.idOf(row) : ownId(row)) || undefined

  function withNext(held: Pages, next: Answer): Pages {
    const { list, data, last_page, total } = fieldsOf(next)
    const found = (list ?? data ?? []) as readonly Row[]
    const heldIds = new Set(held.rows.map(idOf))
    // A new record above may have pushed some on to this page.
    const added = found.filter((row) => idOf(row) === undefined || !heldIds.has(idOf(row)))
    const rows = [...held.rows, ...added]
    const count = held.count + 1
    const isLast = last_page == null ? rows.length >= (total ?? Infinity) : count >= Number(last_page)
    return { rows, count, isWhole: isLast || found.length < pageSize, answer: next.data }
  }

  async function fetchPages(shown?: Pages): Promise<Pages> {
    const range = wanted
    const isQuiet = isInBackground()
    // Whoever has not pulled the list down themselves may be far below its top.
    const last = Math.max(range.last, isQuiet && shown ? shown.count : 0)
    let held: Pages = shown && range.first > 1 ? shown : { rows: [], count: 0, isWhole: false }

    async function fetchNext(count: number): Promise<void> {
      const pages = Array.from({ length: count }, (_, index) => held.count + 1 + index)
      const answers = await Promise.all(pages.map((page) => fetchPage(page, held.rows.at(-1))))
      for (const next of answers) if (!held.isWhole) held = withNext(held, next)
    }

    await fetchNext(1)
    // Only the first may show a mask: by the next, the user is scrolling again. A newer question ends this one.
    const quietly = isQuiet ? inBackground : withoutMask
    while (!held.isWhole && held.count < last && range === wanted)
      await quietly(() => fetchNext(Math.min(last - held.count, PAGES_AT_ONCE)))
    return held
  }

  const { data, state, progress, ...load } = useLoad(
    fetchPages,
    // Whoever has deleted all rows in sight is shown the next ones, and not that there are none.
    ({ rows, isWhole }) => isWhole && rows.length === 0,
    // A busy server refuses as well. Below the rows, the user sees that the next page has failed, and asks for it again.
    (error) => wanted.first === 1 && (isLost(error) || isRefusal(error)),
  )

  const more = computed<MoreState>(() => {
    if (data.value?.isWhole) return 'noMore'
    return progress.value === 'ready' ? 'idle' : progress.value
  })

  function ask(first: number, last: number): Promise<void> {
    wanted = { first, last }
    return load.refresh()
  }

  /** The next page, or the one that failed. After a failed refresh, the pages before it come anew, too. */
  async function loadMore(): Promise<void> {
    const next = (data.value?.count ?? 0) + 1
    if (more.value === 'idle') await ask(next, next)
    else if (more.value === 'failed') await ask(wanted.first, next)
  }

  return {
    /** Tells lists apart that take turns in one `ListView`. */
    key: Symbol('list'),
    rows: computed({
      get: () => data.value?.rows ?? [],
      set: (rows) => data.value && (data.value = { ...data.value, rows }),
    }),
    idOf,
    /** All that the newest answer has brought. It stays until there is another one. */
    answer: computed<Answer['data'] | undefined>((earlier) => data.value?.answer ?? earlier),
    state,
    more,
    loadMore,
    /** Asks the same question again, for all pages that are held. They stay until the answers are there. */
    refresh: () => ask(1, data.value?.count ?? 1),
    /** For whoever pulls the list down: the first page is enough. */
    refreshTop: () => ask(1, 1),
    /** Asks a new question, such as another keyword or tab. The old rows go at once, and late answers for them are dropped. */
    startOver: () => {
      wanted = { first: 1, last: 1 }
      return load.startOver()
    },
  }
}

/** What a `ListView` needs of such a list. */
export type PagedRows<Row> = Omit<ReturnType<typeof usePagedList<{ data: Row[] }>>, 'answer'>

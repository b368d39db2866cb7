import { computed, getCurrentScope, ref, shallowRef } from 'vue'
import { isObject } from '@/lib'
import { isLost, reportUnhandled } from '@/server'
import { inBackground } from '@/shell'
import { canRefreshLater } from '../states/canRefreshLater'
import { faultOf, type LoadState } from '../states/useLoad'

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

/** Pages count from 1. `last` is the last row of the previous page, for servers that go on from a record. */
export type FetchPage<Answer extends PageAnswer> = (
  page: number,
  last: RowOf<Answer> | undefined,
) => Promise<Answer>

export interface PagedListOptions<Row> {
  /** For answers that name no end: a page with fewer rows is the last. */
  pageSize?: number
  /**
   * Tells rows apart, because rows that somebody adds or removes shift the others from page to page. By default, this is
   * the `id` together with the application. A row without an id always stays.
   */
  idOf?(row: Row): string | undefined
}

export type MoreState = 'idle' | 'loading' | 'failed' | 'refused' | 'noMore'

/** How often all pages are asked for again while somebody goes on removing rows. */
const MOST_RESTARTS = 3

const fieldsOf = ({ data }: PageAnswer) => (Array.isArray(data) ? { list: data } : (data ?? {})) as PageFields

const rowsOf = <Answer extends PageAnswer>(answer: Answer) =>
  (fieldsOf(answer).list ?? fieldsOf(answer).data ?? []) as readonly RowOf<Answer>[]

const ownId = (row: unknown) => (isObject(row) && row.id ? [row.ca_id, row.id].join(' ') : undefined)

/** A list that grows page by page, for a `ListView`. It ends where the answer says so, else at an empty page. */
export function usePagedList<Answer extends PageAnswer>(
  fetchPage: FetchPage<Answer>,
  { pageSize = 1, ...options }: PagedListOptions<RowOf<Answer>> = {},
) {
  type Row = RowOf<Answer>
  const rows = shallowRef<Row[]>([])
  const answer = shallowRef<Answer['data']>()
  const more = ref<MoreState>('idle')
  const loadedPages = ref(0)
  const scope = getCurrentScope()
  let receivedCount = 0
  let lastAsked = 0
  /** The last refresh has failed, so rows may be missing in the pages that are held. */
  let isOutdated = false

  interface Held {
    rows: Row[]
    received: number
    pages: number
    isWhole: boolean
    answer?: Answer['data']
  }

  const NOTHING: Held = { rows: [], received: 0, pages: 0, isWhole: false }

  const state = computed<LoadState>(() => {
    if (loadedPages.value === 0)
      return more.value === 'failed' || more.value === 'refused' ? more.value : 'loading'
    return rows.value.length > 0 ? 'ready' : 'empty'
  })

  const idOf = (row: Row) => (options.idOf ? options.idOf(row) : ownId(row)) || undefined
  const idsOf = (held: readonly Row[]) => new Set(held.map(idOf))

  /** The next page, and whether rows before it were removed. Other rows have then moved up into pages already fetched. */
  async function fetchNext({ rows: held, pages, answer: data = null }: Held, isGrowing: boolean) {
    const { last_page, total } = fieldsOf({ data })
    const [next, again] = await Promise.all([
      fetchPage(pages + 1, held.at(-1)),
      // Without a total, the previous page is fetched again: if rows have moved up, it is empty or has a row that is not
      // held. If this extra request fails, the next page shows all the same.
      isGrowing && last_page && total == null
        ? fetchPage(pages, undefined).catch(() => undefined)
        : undefined,
    ])
    if (!again) return { next, hasMovedUp: (fieldsOf(next).total ?? NaN) < (total ?? NaN) }
    const present = rowsOf(again)
    const heldIds = idsOf(held)
    return { next, hasMovedUp: present.length === 0 || present.some((row) => !heldIds.has(idOf(row))) }
  }

  function grow({ rows: held, received, pages }: Held, next: Answer): Held {
    const { last_page, total } = fieldsOf(next)
    const added = rowsOf(next)
    const heldIds = idsOf(held)
    const count = received + added.length
    const isLast = last_page == null ? count >= (total ?? Infinity) : pages + 1 >= Number(last_page)
    return {
      rows: [...held, ...added.filter((row) => idOf(row) === undefined || !heldIds.has(idOf(row)))],
      received: count,
      pages: pages + 1,
      isWhole: isLast || added.length < pageSize,
      answer: next.data,
    }
  }

  function show(held: Held): void {
    rows.value = held.rows
    receivedCount = held.received
    loadedPages.value = held.pages
    answer.value = held.answer
    more.value = held.isWhole ? 'noMore' : 'idle'
    isOutdated = false
  }

  /** Fetches the pages from `first` to `last`, and shows them together once the last one has come. */
  async function load(first: number, last = first, retries = 0): Promise<void> {
    const asked = ++lastAsked
    const isRefresh = first === 1 && loadedPages.value > 0
    // A failed refresh leaves the list as it was.
    const wasComplete = isRefresh && more.value === 'noMore'
    if (!wasComplete) more.value = 'loading'
    let held = NOTHING
    if (first > 1)
      held = { ...NOTHING, rows: rows.value, received: receivedCount, pages: first - 1, answer: answer.value }
    let restarts = 0
    try {
      do {
        const ask = () => fetchNext(held, held.pages === first - 1 && first > 1)
        const { next, hasMovedUp } = await (retries > 0 ? inBackground(ask) : ask())
        if (asked !== lastAsked) return
        held = hasMovedUp && restarts++ < MOST_RESTARTS ? NOTHING : grow(held, next)
      } while (held.pages < last && !held.isWhole)
      show(held)
    } catch (error) {
      reportUnhandled(error)
      if (asked !== lastAsked) return
      more.value = wasComplete ? 'noMore' : faultOf(error)
      isOutdated = isRefresh
      if (isRefresh && isLost(error)) void refreshLater(asked, retries)
    }
  }

  async function refreshLater(asked: number, retries: number): Promise<void> {
    if ((await canRefreshLater(retries, scope)) && asked === lastAsked)
      await load(1, loadedPages.value, retries + 1)
  }

  /** A row that came twice was pushed down by a new row above it, which the list lacks. */
  const lacksRows = () => more.value === 'noMore' && rows.value.length < receivedCount

  /** The next page, or the one that failed. After a failed refresh, the pages before it come anew, too. */
  async function loadMore(): Promise<void> {
    if (more.value !== 'idle' && more.value !== 'failed') return
    await load(isOutdated ? 1 : loadedPages.value + 1, loadedPages.value + 1)
    // New rows may have pushed the last ones on to one page more. Without that page, they would vanish for a moment.
    if (lacksRows()) await load(1, loadedPages.value + 1)
  }

  /** Asks the same question again, for all pages that are held. They stay until the answers are there. */
  const refresh = () => load(1, loadedPages.value)

  /** For whoever pulls the list down: the first page is enough. */
  const restart = () => load(1)

  /** Asks a new question, such as another keyword or tab. The old rows go at once, and late answers for them are dropped. */
  function reload(): Promise<void> {
    rows.value = []
    loadedPages.value = 0
    return load(1)
  }

  void reload()
  return {
    /** Tells lists apart that take turns in one `ListView`. */
    key: Symbol('list'),
    rows,
    idOf,
    /** All that the newest answer has brought. */
    answer,
    state,
    more,
    loadMore,
    refresh,
    restart,
    reload,
  }
}

/** What a `ListView` needs of such a list. */
export type PagedRows<Row> = Omit<ReturnType<typeof usePagedList<{ data: Row[] }>>, 'answer'>

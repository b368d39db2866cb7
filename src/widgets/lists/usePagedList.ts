import { computed, getCurrentScope, ref, shallowRef } from 'vue'
import { isObject } from '@/lib'
import { isLost, isRefusal, isRightMissing, reportUnhandled } from '@/server'
import { inBackground, isInBackground, withoutMask } from '@/shell'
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

const rowsOf = <Answer extends PageAnswer>(answer: Answer) =>
  (fieldsOf(answer).list ?? fieldsOf(answer).data ?? []) as readonly RowOf<Answer>[]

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
  const rows = shallowRef<Row[]>([])
  const answer = shallowRef<Answer['data']>()
  const more = ref<MoreState>('idle')
  const loadedPages = ref(0)
  const scope = getCurrentScope()
  let lastAsked = 0
  /** Rows may be missing in the pages that are held. */
  let hasRefreshFailed = false

  const state = computed<LoadState>(() => {
    if (loadedPages.value === 0)
      return more.value === 'failed' || more.value === 'refused' ? more.value : 'loading'
    return rows.value.length > 0 ? 'ready' : 'empty'
  })

  const idOf = (row: Row) => (options.idOf ? options.idOf(row) : ownId(row)) || undefined

  /** Without those that a new record above has pushed on to this page. */
  function newRowsOf(next: Answer, held: readonly Row[]): Row[] {
    const heldIds = new Set(held.map(idOf))
    return rowsOf(next).filter((row) => idOf(row) === undefined || !heldIds.has(idOf(row)))
  }

  /** Whether nothing follows this page, with which so many rows are held. */
  function isLast(next: Answer, page: number, heldCount: number): boolean {
    const { last_page, total } = fieldsOf(next)
    if (rowsOf(next).length < pageSize) return true
    return last_page == null ? heldCount >= (total ?? Infinity) : page >= Number(last_page)
  }

  /** Fetches the pages from `first` to `last`, and shows them together once the last one has come. */
  async function load(first: number, last = first, retries = 0): Promise<void> {
    const asked = ++lastAsked
    // Holds for all pages, and not only for the first.
    const isQuiet = retries > 0 || isInBackground()
    const isRefresh = first === 1 && loadedPages.value > 0
    // A failed refresh leaves the list as it was.
    const wasComplete = isRefresh && more.value === 'noMore'
    if (!wasComplete) more.value = 'loading'
    const held = first > 1 ? [...rows.value] : []
    let page = first - 1
    let next: Answer
    try {
      let coming: Answer[] = []
      do {
        if (coming.length === 0) {
          const count = page < first ? 1 : Math.min(last - page, PAGES_AT_ONCE)
          const pages = Array.from({ length: count }, (_, index) => page + 1 + index)
          const ask = () => Promise.all(pages.map((wanted) => fetchPage(wanted, held.at(-1))))
          // Only the first may show a mask: by the next, the user is scrolling again.
          coming = await (isQuiet ? inBackground(ask) : page < first ? ask() : withoutMask(ask))
          if (asked !== lastAsked) return
        }
        next = coming.shift() as Answer
        held.push(...newRowsOf(next, held))
        page++
      } while (page < last && !isLast(next, page, held.length))
      rows.value = held
      answer.value = next.data
      loadedPages.value = page
      more.value = isLast(next, page, held.length) ? 'noMore' : 'idle'
      hasRefreshFailed = false
    } catch (error) {
      reportUnhandled(error)
      if (asked !== lastAsked) return
      more.value = wasComplete ? 'noMore' : faultOf(error)
      hasRefreshFailed = isRefresh
      // A busy server refuses as well, and the list may lack what the user has just saved.
      const isBusy = isRefusal(error) && !isRightMissing(error)
      if (isRefresh && (isLost(error) || isBusy)) void refreshLater(asked, retries)
    }
  }

  async function refreshLater(asked: number, retries: number): Promise<void> {
    if ((await canRefreshLater(retries, scope)) && asked === lastAsked)
      await load(1, loadedPages.value, retries + 1)
  }

  /** The next page, or the one that failed. After a failed refresh, the pages before it come anew, too. */
  async function loadMore(): Promise<void> {
    if (more.value === 'idle' || more.value === 'failed')
      await load(hasRefreshFailed ? 1 : loadedPages.value + 1, loadedPages.value + 1)
  }

  /** Asks the same question again, for all pages that are held. They stay until the answers are there. */
  const refresh = () => load(1, loadedPages.value)

  /** For whoever pulls the list down: the first page is enough. */
  const refreshTop = () => load(1)

  /** Asks a new question, such as another keyword or tab. The old rows go at once, and late answers for them are dropped. */
  function startOver(): Promise<void> {
    rows.value = []
    loadedPages.value = 0
    return load(1)
  }

  void startOver()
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
    refreshTop,
    startOver,
  }
}

/** What a `ListView` needs of such a list. */
export type PagedRows<Row> = Omit<ReturnType<typeof usePagedList<{ data: Row[] }>>, 'answer'>

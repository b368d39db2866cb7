import { computed, ref, shallowRef } from 'vue'
import { isObject } from '@/lib'
import { reportUnhandled } from '@/server'
import { faultOf, type LoadState } from '../states/useLoad'

interface PageFields {
  list?: readonly unknown[] | null
  data?: readonly unknown[] | null
  last_page?: number | string | null
  /** Of all rows. It counts where no `last_page` is named. */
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

/** Pages count from 1. `last` ends the previous page, for lists that go on from a record. */
export type FetchPage<Answer extends PageAnswer> = (
  page: number,
  last: RowOf<Answer> | undefined,
) => Promise<Answer>

export interface PagedListOptions<Row> {
  /** For answers that name no end: a shorter page is the last. */
  pageSize?: number
  /**
   * Tells rows apart, since what others add pushes them from page to page. By default that is the `id` within their
   * application. A row without one always stays.
   */
  idOf?(row: Row): string | undefined
}

export type MoreState = 'idle' | 'loading' | 'failed' | 'refused' | 'noMore'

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
  let lastAsked = 0

  const state = computed<LoadState>(() => {
    if (loadedPages.value === 0)
      return more.value === 'failed' || more.value === 'refused' ? more.value : 'loading'
    return rows.value.length > 0 ? 'ready' : 'empty'
  })

  const idOf = (row: Row) => (options.idOf ? options.idOf(row) : ownId(row))

  /** Without those that a new record above has pushed on to this page. */
  function newRowsOf(next: Answer, held: readonly Row[]): Row[] {
    const heldIds = new Set(held.map(idOf))
    return rowsOf(next).filter((row) => idOf(row) === undefined || !heldIds.has(idOf(row)))
  }

  /** Whether nothing follows this page, before which so many rows are held. */
  function isLast(next: Answer, page: number, heldCount: number): boolean {
    const { last_page, total } = fieldsOf(next)
    const { length } = rowsOf(next)
    if (length < pageSize) return true
    return last_page == null ? heldCount + length >= (total ?? Infinity) : page >= Number(last_page)
  }

  /** What comes shows together, when the last of these pages is there. */
  async function load(first: number, last = first): Promise<void> {
    const asked = ++lastAsked
    // A failed refresh leaves the list as it was.
    const wasComplete = first === 1 && loadedPages.value > 0 && more.value === 'noMore'
    if (!wasComplete) more.value = 'loading'
    let held = first > 1 ? rows.value : []
    let page = first - 1
    let next: Answer
    let isWhole: boolean
    try {
      do {
        next = await fetchPage(++page, held.at(-1))
        if (asked !== lastAsked) return
        isWhole = isLast(next, page, held.length)
        held = [...held, ...newRowsOf(next, held)]
      } while (page < last && !isWhole)
      rows.value = held
      answer.value = next.data
      loadedPages.value = page
      more.value = isWhole ? 'noMore' : 'idle'
    } catch (error) {
      reportUnhandled(error)
      if (asked === lastAsked) more.value = wasComplete ? 'noMore' : faultOf(error)
    }
  }

  /** The next page, or the one that failed. */
  async function loadMore(): Promise<void> {
    if (more.value === 'idle' || more.value === 'failed') await load(loadedPages.value + 1)
  }

  /** Asks the same question again, for all pages that are held. They stay until the answers are there. */
  const refresh = () => load(1, loadedPages.value)

  /** For whoever pulls the list down: the first page is enough. */
  const restart = () => load(1)

  /** Asks a new question, such as another keyword or tab. The old rows go at once, and their late answers too. */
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

import { computed, ref, shallowRef } from 'vue'
import { reportUnhandled } from '@/server'
import { faultOf, type LoadState } from '../states/useLoad'

interface PageFields {
  list?: readonly unknown[] | null
  data?: readonly unknown[] | null
  last_page?: number
  /** Of all rows. It counts where no `last_page` is named. */
  total?: number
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
   * Passes over rows that are held already, as when a new record has pushed them on to the next page.
   * Not for attachments, whose rows share their record's `id`.
   */
  idOf?(row: Row): unknown
}

export type MoreState = 'idle' | 'loading' | 'failed' | 'refused' | 'noMore'

const fieldsOf = ({ data }: PageAnswer) => (Array.isArray(data) ? { list: data } : (data ?? {})) as PageFields

/** A list that grows page by page, for a `ListView`. It ends where the answer says so, else at an empty page. */
export function usePagedList<Answer extends PageAnswer>(
  fetchPage: FetchPage<Answer>,
  options: PagedListOptions<RowOf<Answer>> = {},
) {
  type Row = RowOf<Answer>
  const rows = shallowRef<Row[]>([])
  const answer = shallowRef<Answer['data']>()
  const more = ref<MoreState>('idle')
  const loadedPages = ref(0)
  let receivedCount = 0
  let lastAsked = 0

  interface Held {
    rows: Row[]
    received: number
    pages: number
    isWhole: boolean
    answer?: Answer['data']
  }

  const state = computed<LoadState>(() => {
    if (loadedPages.value === 0)
      return more.value === 'failed' || more.value === 'refused' ? more.value : 'loading'
    return rows.value.length > 0 ? 'ready' : 'empty'
  })

  function grow({ rows: before, received, pages }: Held, { data }: Answer): Held {
    const { list, data: rowsOfData, last_page, total = Infinity } = fieldsOf({ data })
    const added = (list ?? rowsOfData ?? []) as readonly Row[]
    const heldIds = new Set(before.map((row) => options.idOf?.(row)))
    const count = received + added.length
    const isLast = last_page === undefined ? count >= total : pages + 1 >= last_page
    return {
      rows: [...before, ...added.filter((row) => !options.idOf || !heldIds.has(options.idOf(row)))],
      received: count,
      pages: pages + 1,
      isWhole: isLast || added.length < (options.pageSize ?? 1),
      answer: data,
    }
  }

  function show(held: Held): void {
    rows.value = held.rows
    receivedCount = held.received
    loadedPages.value = held.pages
    answer.value = held.answer
    more.value = held.isWhole ? 'noMore' : 'idle'
  }

  /** What comes shows together, when the last of these pages is there. */
  async function load(first: number, last = first): Promise<void> {
    const asked = ++lastAsked
    // A failed refresh leaves the list as it was.
    const wasComplete = first === 1 && loadedPages.value > 0 && more.value === 'noMore'
    more.value = 'loading'
    let held: Held = { rows: [], received: 0, pages: 0, isWhole: false }
    if (first > 1) held = { ...held, rows: rows.value, received: receivedCount, pages: first - 1 }
    try {
      do {
        const received = await fetchPage(held.pages + 1, held.rows.at(-1))
        if (asked !== lastAsked) return
        held = grow(held, received)
      } while (held.pages < last && !held.isWhole)
      show(held)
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

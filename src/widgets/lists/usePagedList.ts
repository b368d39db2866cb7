import { computed, ref, shallowRef } from 'vue'
import { reportUnhandled } from '@/server'
import type { LoadState } from '../states/useLoad'

/** The servers send rows bare, or under `list` or `data` beside the number of the last page. */
type PageData<Row> = Row[] | { list?: Row[] | null; data?: Row[] | null; last_page?: number } | null

export type MoreState = 'idle' | 'loading' | 'failed' | 'noMore'

/** Pages count from 1. `last` ends the previous page, for lists that go on from a record. */
export type FetchPage<Row> = (page: number, last: Row | undefined) => Promise<{ data: PageData<Row> }>

/** A list that grows page by page. It ends at `last_page`, at an empty page, or at one shorter than `pageSize`. */
export function usePagedList<Row>(fetchPage: FetchPage<Row>, pageSize = 1) {
  const rows = shallowRef<Row[]>([])
  const more = ref<MoreState>('idle')
  const loadedPages = ref(0)
  let lastAsked = 0

  const state = computed<LoadState>(() => {
    if (loadedPages.value === 0) return more.value === 'failed' ? 'failed' : 'loading'
    return rows.value.length > 0 ? 'ready' : 'empty'
  })

  async function load(page: number): Promise<void> {
    const asked = ++lastAsked
    // A failed refresh leaves the list as it was.
    const wasComplete = page === 1 && loadedPages.value > 0 && more.value === 'noMore'
    more.value = 'loading'
    try {
      const { data } = await fetchPage(page, page > 1 ? rows.value.at(-1) : undefined)
      if (asked !== lastAsked) return
      const {
        list,
        data: rowsOfData,
        last_page = Infinity,
      } = Array.isArray(data) ? { list: data } : (data ?? {})
      const added = list ?? rowsOfData ?? []
      rows.value = page > 1 ? [...rows.value, ...added] : added
      loadedPages.value = page
      more.value = page >= last_page || added.length < pageSize ? 'noMore' : 'idle'
    } catch (error) {
      reportUnhandled(error)
      if (asked === lastAsked) more.value = wasComplete ? 'noMore' : 'failed'
    }
  }

  /** The next page, or the one that failed. */
  async function loadMore(): Promise<void> {
    if (more.value === 'idle' || more.value === 'failed') await load(loadedPages.value + 1)
  }

  /** Asks the same question again. The rows stay until the answer is there. */
  const refresh = () => load(1)

  /** Asks a new question, such as another keyword or tab. The old rows go at once, and their late answers too. */
  function reload(): Promise<void> {
    rows.value = []
    loadedPages.value = 0
    return load(1)
  }

  void reload()
  return { rows, state, more, loadMore, refresh, reload }
}

export type PagedRows<Row> = ReturnType<typeof usePagedList<Row>>

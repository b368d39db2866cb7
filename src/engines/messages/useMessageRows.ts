// The rows of one tab and filter. They come straight from the store: first its newest ten messages, then ten more with each
// page. The server is asked only when the store does not hold enough.
import { computed, ref, shallowReactive, shallowRef, watch } from 'vue'
import { reportUnhandled, type MsgRecord } from '@/server'
import { withoutMask } from '@/shell'
import { useMessageStore, type MsgPlace } from '@/store'
import type { LoadState, MoreState } from '@/widgets'
import {
  hasTerm,
  isEveryMessage,
  isInTab,
  isReadTab,
  oncePerRecord,
  paramOf,
  passesFilter,
} from './messageFilter'
import type { MessageQuestion } from './messageFilter'

const PAGE_SIZE = 10
const SEARCH_PAGE_SIZE = 20

/** For one question and one edition of the lists. With `keepsRows`, a message that is read or handled stays in sight. */
export function useMessageRows(question: MessageQuestion, keepsRows = false) {
  const messages = useMessageStore()
  const { method, filter = {}, term } = question
  const page_size = term ? SEARCH_PAGE_SIZE : PAGE_SIZE
  const isUnfiltered = isEveryMessage(question) && Object.keys(filter).length === 0

  const wantedCount = ref(PAGE_SIZE)
  const server = ref<MoreState>('idle')
  const ownEnd = shallowRef<MsgPlace>()
  /** What the server has sent for this filter. These messages are shown even if they do not pass `passesFilter`. */
  const answered = shallowReactive(new Set<string>())
  const kept = new Set<string>()

  /** The list has no gap down to here. If older messages were shown, the next page would come in above them, unseen. */
  const end = computed(() => {
    const [own, run] = [ownEnd.value, question.hasTypedText ? undefined : messages.runEnds[method]]
    return own && (!run || own.send_time <= run.send_time) ? own : run
  })

  const source = computed(() => {
    const oldest = server.value === 'noMore' ? -Infinity : (end.value?.send_time ?? Infinity)
    const isByReading = isReadTab(question)
    const records = messages.msgData[method].filter(
      (record) =>
        (record.send_time >= oldest || (isByReading && record.read_time)) &&
        (isInTab(record, question) || kept.has(record.log_id)) &&
        (answered.has(record.log_id) || passesFilter(record, filter)) &&
        hasTerm(record, term),
    )
    if (isByReading) records.sort((a, b) => (b.read_time ?? 0) - (a.read_time ?? 0))
    return oncePerRecord(records)
  })

  const rows = computed<MsgRecord[]>((before) => {
    // A new message at the top must not push the last row out.
    const lastId = before?.at(-1)?.log_id
    const lastPlace = source.value.findIndex(({ log_id }) => log_id === lastId)
    return source.value.slice(0, Math.max(wantedCount.value, lastPlace + 1))
  })

  const more = computed<MoreState>(() => (rows.value.length < source.value.length ? 'idle' : server.value))

  const state = computed<LoadState>(() => {
    if (rows.value.length > 0) return 'ready'
    if (server.value === 'noMore') return 'empty'
    return server.value === 'failed' ? 'failed' : 'loading'
  })

  async function getOldDataFn(): Promise<void> {
    server.value = 'loading'
    try {
      const log_id = end.value?.log_id ?? ''
      const query = { method, log_id, page_size, param: paramOf(question) }
      // The line below the rows says that more are being loaded. Those that are there can be opened meanwhile.
      const page = await withoutMask(() => messages.fetchOlder(query, isUnfiltered))
      if (!page) return
      for (const record of page) answered.add(record.log_id)
      ownEnd.value = page.at(-1) ?? ownEnd.value
      // A server that gives the same page again must not be asked for ever.
      server.value = page.length < page_size || ownEnd.value?.log_id === log_id ? 'noMore' : 'idle'
      wantedCount.value = Math.max(wantedCount.value, source.value.length)
    } catch (error) {
      reportUnhandled(error)
      server.value = 'failed'
    }
  }

  /** Shows the next page, or tries again if that has failed. */
  function clickMore(): void {
    if (more.value === 'failed') server.value = 'idle'
    else if (more.value === 'idle') wantedCount.value = rows.value.length + PAGE_SIZE
  }

  watch(
    () => server.value === 'idle' && source.value.length < wantedCount.value,
    (isShort) => isShort && getOldDataFn(),
    { immediate: true },
  )
  if (keepsRows) watch(rows, (shown) => shown.forEach(({ log_id }) => kept.add(log_id)), { immediate: true })

  return { rows, state, more, loadMore: clickMore, startOver: clickMore }
}

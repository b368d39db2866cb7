// An application's records, with their search. `RecordList` draws them.
import { markRaw, ref, shallowRef } from 'vue'
import { useListSearch } from '@/engines/forms'
import { isOn } from '@/lib'
import type { RecordList, RecordListConfig, RecordListEntry, RecordListQuery } from '@/server'
import { currentProject, useMineStore } from '@/store'
import { usePagedList, type PagedRows } from '@/widgets'

export function useRecordList(
  ca_id: string,
  fetchList: (query: RecordListQuery) => Promise<{ data: RecordList }>,
) {
  const { caller } = useMineStore()
  const config = shallowRef<RecordListConfig>()
  /** None unless the records take replies. */
  const replyTitle = ref<string>()
  /** None until the list is first wanted. */
  const pages = shallowRef<PagedRows<RecordListEntry>>()
  const search = useListSearch(() => pages.value?.reload())

  /** Its rows are of no use: the search by the current project needs the configuration first. */
  async function configure(): Promise<void> {
    const { data } = await fetchList({ ...caller, ca_id, link_status: 0, page: 1 })
    const { title, sn } = currentProject()
    config.value ??= data.config ?? { head: {} }
    search.configure(config.value, { 项目名称: title, 项目编号: sn })
  }

  async function fetchPage(page: number) {
    if (!config.value) await configure()
    const { data } = await fetchList({ ...caller, ca_id, link_status: 1, page, search: search.value })
    replyTitle.value = isOn(data.reply_status) ? (data.reply_title ?? '') : undefined
    return { data: data.content }
  }

  /** Loads from the first page on, with the search in use. */
  async function getList(): Promise<void> {
    if (pages.value) await pages.value.refresh()
    else pages.value = usePagedList(fetchPage)
  }

  return markRaw({ config, replyTitle, pages, search, getList })
}

export type Records = ReturnType<typeof useRecordList>

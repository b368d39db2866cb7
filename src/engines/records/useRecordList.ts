// An application's records, with their search and their deletion. `RecordList` draws them.
import { computed, markRaw, ref, shallowRef } from 'vue'
import { useListSearch, type ChipText } from '@/engines/forms'
import { isOn, textOf } from '@/lib'
import type { FormField, RecordListConfig, RecordListEntry } from '@/server'
import { currentProject, useCaller } from '@/store'
import { usePagedList, type PagedRows } from '@/widgets'
import { imgData, listTypeOf } from './recordCards'
import type { ListRequests } from './recordSource'
import { useBatchSelect } from './useBatchSelect'

/** The titles of the fields that name a record's project. The search criteria have the same titles. */
const PROJECT_TITLES = ['项目名称', '项目编号']

function projectOf(fields: readonly FormField[]): Partial<Record<string, string>> {
  const held = fields.filter(({ title }) => PROJECT_TITLES.includes(title))
  return Object.fromEntries(held.map(({ title, value }) => [title, textOf(value)]))
}

interface Application {
  ca_id: string
  app_id?: string
  list_type?: string | number
}

interface RecordListOptions extends ListRequests {
  chipText?: ChipText
}

export function useRecordList(
  { ca_id, app_id, list_type }: Application,
  { fetchList, remove, missingText, chipText }: RecordListOptions,
) {
  const caller = useCaller()
  const listType = listTypeOf(list_type)
  const isShown = ref(false)
  const config = shallowRef<RecordListConfig>()
  /** None unless the records take replies. */
  const replyTitle = ref<string>()
  /** Absent before the first load, and after `showSaved`. */
  const pages = shallowRef<PagedRows<RecordListEntry>>()
  const search = useListSearch(() => pages.value?.startOver(), { chipText })
  /** The project of the last saved record, if any. Otherwise the first search is for the current project. */
  let project: ReturnType<typeof projectOf> | undefined

  /** Fetches only the configuration, which the search by project needs first. The rows of this answer are dropped. */
  async function configure(): Promise<void> {
    const { data } = await fetchList({ ...caller, ca_id, link_status: 0, page: 1 })
    const { title, sn } = currentProject()
    config.value ??= { head: {}, ...data.config }
    search.configure(config.value, project ?? { 项目名称: title, 项目编号: sn })
  }

  async function fetchPage(page: number) {
    if (!config.value) await configure()
    const { data } = await fetchList({ ...caller, ca_id, link_status: 1, page, search: search.value })
    replyTitle.value = isOn(data.reply_status) ? (data.reply_title ?? '') : undefined
    return { data: data.content }
  }

  /** In list_down, a record stands once for each of its attachments. */
  function idOf(record: RecordListEntry): string {
    const files = listType === 'list_down' && config.value ? imgData(record, config.value) : []
    return [record.id, ...files.map(({ id }) => id)].join(' ')
  }

  async function load(how: 'refreshTop' | 'refresh'): Promise<void> {
    if (pages.value) await pages.value[how]()
    else pages.value = usePagedList(fetchPage, { idOf })
  }

  /** Loads from the first page on, with the search in use. */
  const getList = () => load('refreshTop')

  /** Call this after a record of the list has been voided or modified. */
  const refreshList = () => load('refresh')

  /** Shows a record that has just been sent. In a search for another project, it would seem lost. */
  function showSaved(saved: readonly FormField[]): void {
    project = projectOf(saved)
    search.searchFor(project)
    pages.value = undefined
    if (isShown.value) void getList()
    else isShown.value = true
  }

  const rows = computed({
    get: () => pages.value?.rows.value ?? [],
    set: (left) => pages.value && (pages.value.rows.value = left),
  })

  return markRaw({
    app_id,
    listType,
    isShown,
    config,
    replyTitle,
    pages,
    search,
    batch: useBatchSelect({ rows, refresh: refreshList }, (ids) => remove(ids, { uid: caller.uid, ca_id }), {
      missingText,
    }),
    getList,
    showSaved,
    refreshList,
  })
}

export type Records = ReturnType<typeof useRecordList>

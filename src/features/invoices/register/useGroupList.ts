// What has been registered in one group, narrowed further by a search. `GroupList` draws it.
import { markRaw } from 'vue'
import { useListSearch } from '@/engines/forms'
import { useBatchSelect } from '@/engines/records'
import type { FormField, ListSearch } from '@/server'
import { onReturn } from '@/shell'
import { usePagedList } from '@/widgets'
import type { GroupQuery } from '../pageTypes'
import type { Grouping, RegisterOptions } from './useRegister'

const PAGE_SIZE = 15

interface GroupListOptions<Row> extends Pick<RegisterOptions, 'chipText'> {
  groupings: readonly Grouping[]
  criteria: readonly FormField[]
  fetchRows: (
    query: Pick<GroupQuery, 'title' | 'group_type'> & { page: number; page_size: number },
    search: ListSearch | undefined,
    /** The criterion that the group's title stands for. */
    own: string,
  ) => Promise<{ data: { list: Row[]; last_page: number | string } }>
  remove: (ids: string[]) => Promise<unknown>
  missingText: string
}

export function useGroupList<Row extends { id: string }>(
  { title, group_type, search: given }: GroupQuery,
  { groupings, criteria, chipText, fetchRows, remove, missingText }: GroupListOptions<Row>,
) {
  const own = groupings.find((grouping) => grouping.group_type === group_type)?.criterion ?? ''

  const search = useListSearch(() => list.startOver(), {
    fields: criteria,
    given,
    isLeftOut: (id) => id === own,
    chipText,
  })

  const list = usePagedList((page) =>
    fetchRows({ title, group_type, page, page_size: PAGE_SIZE }, search.value, own),
  )

  const batch = useBatchSelect(list, remove, { missingText })

  onReturn(list.refresh)

  return markRaw({ search, list, batch })
}

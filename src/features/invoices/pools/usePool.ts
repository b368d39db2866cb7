// What a pool's page shows: its invoices, or groups of them. `PoolFrame` draws it.
import { computed, markRaw, ref, watch } from 'vue'
import { decimalMath, toFixedCopy } from '@/lib'
import { operatePlanPoolApi, type PoolEntry, type PoolFilter, type PoolGroup } from '@/server'
import { useLateKeyword, usePagedList } from '@/widgets'
import { kindOf } from '../invoice/invoiceKinds'

const PAGE_SIZE = 15

type PoolRow = PoolEntry | PoolGroup

export const isGroup = (row: PoolRow): row is PoolGroup => !('id' in row)

export function usePool(first: Omit<PoolFilter, 'keyword'>) {
  const filter = ref({ ...first })
  const { typed, keyword } = useLateKeyword(() => list.startOver())

  async function fetchPage(query: PoolFilter, page: number) {
    // The personal pool has no pages, since its groups come all together.
    const pages = query.pool_type === '2' ? { page, page_size: PAGE_SIZE } : {}
    const { data } = await operatePlanPoolApi.getTicketPoolGroupData({ ...query, ...pages })
    const rows: readonly PoolRow[] = Array.isArray(data) ? data : data.list
    const { last_page, total } = Array.isArray(data) ? { last_page: 1, total: undefined } : data
    return { data: { list: rows, last_page, total } }
  }

  const list = usePagedList((page) => fetchPage({ ...filter.value, keyword: keyword.value }, page))

  /** The newest rows, under the first filter of the page and without a keyword. */
  const fetchNewest = async () => (await fetchPage({ ...first, keyword: '' }, 1)).data.list

  /** For groups, the number and the amount of all their invoices. For single invoices, only their number. */
  const totals = computed(() => {
    const total = list.answer.value?.total
    if (total !== undefined) return { count: total }
    const groups = list.rows.value.filter(isGroup)
    const sumOf = (key: 'num' | 'total') => decimalMath.sum(groups.map((group) => group[key]))
    return { count: sumOf('num'), amount: toFixedCopy(sumOf('total')) }
  })

  function nameOf({ name }: PoolGroup): string {
    const { pool_type, group_type } = filter.value
    return (pool_type === '2' && group_type === 1 && kindOf(name)?.titleText) || name
  }

  watch(filter, () => list.startOver(), { deep: true })

  return markRaw({ filter, typed, keyword, list, totals, fetchNewest, nameOf })
}

export type Pool = ReturnType<typeof usePool>

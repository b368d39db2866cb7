// What has been registered, in groups by one of three criteria and narrowed by a search. `GroupRegister` draws it.
import { computed, markRaw, ref, watch } from 'vue'
import { useListSearch, type ChipText } from '@/engines/forms'
import { decimalMath, textOf, toFixedCopy } from '@/lib'
import type { AmountGroup, FormField, ListSearch } from '@/server'
import { currentProject } from '@/store'
import { usePagedList } from '@/widgets'
import { CONTRACT, PROJECT } from './filters'

const SAMPLE: AmountGroup = { title: '2021年04月', num: 1, total_money: '7.00' }

export interface Grouping {
  name: string
  group_type: 1 | 2 | 3
  /** The criterion that the groups are made by. The search does not offer it. */
  criterion?: string
}

export interface RegisterOptions {
  groupings: readonly Grouping[]
  criteria: readonly FormField[]
  chipText?: ChipText
  /** Shows a sample, without a request to the server. */
  isPreview: boolean
  fetchGroups: (
    page: number,
    group_type: Grouping['group_type'],
    search?: ListSearch,
  ) => Promise<{ list: AmountGroup[]; last_page: number }>
}

export function useRegister({ groupings, criteria, isPreview, ...options }: RegisterOptions) {
  const tab = ref(0)
  const grouping = computed(() => groupings[tab.value] as Grouping)

  const search = useListSearch(() => list.startOver(), {
    fields: criteria,
    isLeftOut: (id) => id === grouping.value.criterion,
    chipText: options.chipText,
  })
  if (!isPreview) search.searchFor({ [PROJECT.title]: currentProject().title })

  const list = usePagedList(
    async (page) => {
      const sample = { list: [SAMPLE], last_page: 1 }
      const found = isPreview
        ? sample
        : await options.fetchGroups(page, grouping.value.group_type, search.value)
      return { data: { ...found, isPartial: found.last_page > page } }
    },
    { idOf: ({ title }) => title },
  )

  /** Of the groups that have been loaded. */
  const totals = computed(() => ({
    isPartial: list.answer.value?.isPartial,
    count: list.rows.value.reduce((sum, { num }) => sum + Number(num), 0),
    amount: toFixedCopy(decimalMath.sum(list.rows.value.map(({ total_money }) => total_money))),
  }))

  /** Shows what has been registered, if anything. In a search for another project, it would seem lost. */
  function showSaved(saved: readonly FormField[] = []): void {
    const project = textOf(saved.find(({ title }) => title === PROJECT.title)?.value)
    if (!project || project.includes(textOf(search.value?.[PROJECT.id]?.field_value))) return
    search.searchFor({ [PROJECT.title]: project })
    void list.startOver()
  }

  watch(tab, () => {
    const textIn = ({ id }: FormField) => textOf(search.value?.[id]?.field_value)
    search.searchFor({ [PROJECT.title]: textIn(PROJECT), [CONTRACT.title]: textIn(CONTRACT) })
    void list.startOver()
  })

  return markRaw({ groupings, isPreview, tab, grouping, search, list, totals, showSaved })
}

export type Register = ReturnType<typeof useRegister>

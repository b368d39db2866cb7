import { computed, reactive, ref } from 'vue'
import { deepCloneByJSON } from '@/lib'
import { companyApplicationApi, reportUnhandled, type RecordListConfig } from '@/server'
import type { FilterChip } from '@/widgets'
import { isSet, labelOf } from '../model/values'
import { chipText, criteriaOf, emptied, getResult, type Criterion } from './criteria'

/** The search of a list of records, for a `SearchDrawer` and a row of chips. `reload` runs when it has changed. */
export function useListSearch(reload: () => unknown) {
  /** As they stand in the drawer, and as the list was asked. */
  const criteria = ref<Criterion[]>([])
  const applied = ref<Criterion[]>([])
  const isOpen = ref(false)
  let isConfigured = false

  async function loadOptions(criterion: Criterion): Promise<void> {
    const { field } = criterion
    if (field.element !== 'Choice' || !isSet(field.isDict)) return
    const { data } = await companyApplicationApi.api_dict_list({ dict_type: field.code ?? '' })
    criterion.options = data.map(labelOf)
  }

  /** Only the first configuration counts. `presets` are searched for at once, by the titles of their criteria. */
  function configure(config: RecordListConfig, presets: Partial<Record<string, string>> = {}): void {
    if (isConfigured) return
    isConfigured = true
    criteria.value = criteriaOf(config).map((criterion) => ({
      ...criterion,
      value: presets[criterion.field.title] ?? '',
    }))
    applied.value = deepCloneByJSON(criteria.value)
    for (const criterion of criteria.value) loadOptions(criterion).catch(reportUnhandled)
  }

  function searchConfirm(): void {
    applied.value = deepCloneByJSON(criteria.value)
    isOpen.value = false
    reload()
  }

  /** Opens the drawer without what was left in it unconfirmed. */
  function openAsApplied(): void {
    applied.value.forEach(({ labels, value, value2 }, index) =>
      Object.assign(criteria.value[index] ?? {}, { labels, value, value2 }),
    )
    isOpen.value = true
  }

  function clearResult({ key }: FilterChip): void {
    for (const criterion of [...criteria.value, ...applied.value])
      if (criterion.field_id === key) Object.assign(criterion, emptied(criterion))
    reload()
  }

  const chips = computed(() =>
    applied.value
      .map((criterion) => ({ key: criterion.field_id, text: chipText(criterion) }))
      .filter(({ text }) => text),
  )

  return reactive({
    criteria,
    isOpen,
    chips,
    /** For the request. */
    value: computed(() => getResult(applied.value)),
    configure,
    open: () => void (isOpen.value = true),
    openAsApplied,
    close: () => void (isOpen.value = false),
    searchConfirm,
    searchReset: () => criteria.value.forEach((criterion) => Object.assign(criterion, emptied(criterion))),
    clearResult,
  })
}

export type ListSearchState = ReturnType<typeof useListSearch>

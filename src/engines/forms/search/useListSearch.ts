import { computed, reactive, ref } from 'vue'
import { deepCloneByJSON } from '@/lib'
import { companyApplicationApi, reportUnhandled } from '@/server'
import type { FormField, ListSearch, RecordListConfig } from '@/server'
import type { FilterChip } from '@/widgets'
import { isSet, labelOf } from '../model/values'
import { blank, chipText, continued, criteriaOf, criterionOf, getResult, type Criterion } from './criteria'

/** A page's own words on the chip of a criterion; none for the usual ones. */
export type ChipText = (criterion: Criterion) => string | undefined

interface ListSearchOptions {
  /** The page's own criteria. Without them, the list's first configuration brings them. */
  fields?: readonly FormField[]
  /** The `value` of the search that this one goes on from. */
  given?: ListSearch
  /** A criterion for which this gives true is neither offered nor searched for. */
  isLeftOut?: (field_id: string) => boolean
  chipText?: ChipText
}

/** Texts by the titles of their criteria. */
type SearchTexts = Partial<Record<string, string>>

/** The search of a list of records, for a `SearchDrawer` and a row of chips. `startOver` runs when it has changed. */
export function useListSearch(startOver: () => unknown, options: ListSearchOptions = {}) {
  /** `criteria` stand in the drawer. `applied` are those with which the list was loaded. */
  const criteria = ref<Criterion[]>([])
  const applied = ref<Criterion[]>([])
  const isOpen = ref(false)
  let isConfigured = false

  const isInUse = ({ field_id }: Criterion) => !options.isLeftOut?.(field_id)

  async function loadOptions({ field_id, field }: Criterion): Promise<void> {
    if (field.element !== 'Choice' || !isSet(field.isDict)) return
    const { data } = await companyApplicationApi.api_dict_list({ dict_type: field.code ?? '' })
    // The chips need them, too: a page may begin with the search of another one.
    for (const criterion of [...criteria.value, ...applied.value])
      if (criterion.field_id === field_id) criterion.options = data.map(labelOf)
  }

  const apply = () => void (applied.value = deepCloneByJSON(criteria.value))

  function begin(first: Criterion[]): void {
    isConfigured = true
    criteria.value = first
    apply()
    for (const criterion of criteria.value) loadOptions(criterion).catch(reportUnhandled)
  }

  /** Searches for these texts, and for nothing else, as soon as the list loads. */
  function searchFor(texts: SearchTexts): void {
    for (const criterion of criteria.value)
      Object.assign(criterion, blank(), { value: texts[criterion.field.title] ?? '' })
    apply()
  }

  function configure(config: RecordListConfig, presets: SearchTexts = {}): void {
    if (isConfigured) return
    begin(criteriaOf(config))
    searchFor(presets)
  }

  function searchConfirm(): void {
    apply()
    isOpen.value = false
    startOver()
  }

  /** Opens the drawer without what was left in it unconfirmed. */
  function open(): void {
    criteria.value = deepCloneByJSON(applied.value)
    isOpen.value = true
  }

  function clearResult({ key }: FilterChip): void {
    for (const criterion of applied.value) if (criterion.field_id === key) Object.assign(criterion, blank())
    startOver()
  }

  const chips = computed(() =>
    applied.value
      .filter((criterion) => isInUse(criterion) && getResult([criterion]))
      .map((criterion) => ({
        key: criterion.field_id,
        text: options.chipText?.(criterion) ?? chipText(criterion),
      }))
      .filter(({ text }) => text),
  )

  if (options.fields)
    begin(options.fields.map((field) => continued(criterionOf(field.id, field), options.given?.[field.id])))

  return reactive({
    criteria: computed(() => criteria.value.filter(isInUse)),
    isOpen,
    chips,
    /** For the request. */
    value: computed(() => getResult(applied.value.filter(isInUse))),
    configure,
    searchFor,
    open,
    close: () => void (isOpen.value = false),
    searchConfirm,
    searchReset: () => criteria.value.forEach((criterion) => Object.assign(criterion, blank())),
    clearResult,
  })
}

export type ListSearchState = ReturnType<typeof useListSearch>

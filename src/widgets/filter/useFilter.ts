import { computed, reactive, ref, shallowRef } from 'vue'
import type { FilterField } from '@/server'
import { chipsOf, filterOf, withoutChip, type Filter, type FilterChip } from './filterFields'

const KNOWN_TYPES = ['search', 'input', 'enum', 'time']

const canBeSet = ({ type, value }: FilterField) =>
  KNOWN_TYPES.includes(type) && (type !== 'enum' || Array.isArray(value))

/**
 * The filter of a list page, for a `FilterPanel` and a `KwShow`. The panel edits a pending state, which only
 * "确定" applies. `onChange` runs when the applied state has been set by the user: the list should start over.
 */
export function useFilter(description: readonly FilterField[], onChange: (filter: Filter) => unknown) {
  const applied = shallowRef<readonly FilterField[]>([])
  const pending = shallowRef<readonly FilterField[]>([])
  const isOpen = ref(false)

  /** Starts again with other fields, such as those that the server sends for another tab. */
  function setFields(fields: readonly FilterField[]): void {
    pending.value = applied.value = fields.filter(canBeSet)
  }

  function open(): void {
    pending.value = applied.value
    isOpen.value = true
  }

  function kwSearchFn(changed: FilterField): void {
    pending.value = pending.value.map((field) => (field.key === changed.key ? changed : field))
  }

  function apply(fields: readonly FilterField[]): void {
    setFields(fields)
    onChange(filterOf(applied.value))
  }

  function confirm(): void {
    isOpen.value = false
    apply(pending.value)
  }

  setFields(description)

  return reactive({
    /** The applied conditions, as the servers take them. Read them for each request: after midnight, "今天" is another day. */
    get value() {
      return filterOf(applied.value)
    },
    chips: computed(() => applied.value.flatMap(chipsOf)),
    /** The applied fields, for a page that keeps one state per tab. */
    fields: computed(() => applied.value),
    pending: computed(() => pending.value),
    isOpen: computed(() => isOpen.value),
    setFields,
    open,
    kwSearchFn,
    confirm,
    cancel: () => void (isOpen.value = false),
    removeBtnFn: (chip: FilterChip) => apply(applied.value.map((field) => withoutChip(field, chip))),
  })
}

export type ListFilter = ReturnType<typeof useFilter>

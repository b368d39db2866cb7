import { computed, reactive } from 'vue'

interface Row {
  id: string
}

/** The ticked rows of a list, by their ids. A row that has left the list no longer counts. */
export function useTicks(getRows: () => readonly Row[]) {
  const ticked = reactive(new Set<string>())

  const isTicked = ({ id }: Row) => ticked.has(id)
  const isAllTicked = computed(() => getRows().length > 0 && getRows().every(isTicked))

  function toggle({ id }: Row): void {
    if (!ticked.delete(id)) ticked.add(id)
  }

  function toggleAll(): void {
    const ids = isAllTicked.value ? [] : getRows().map(({ id }) => id)
    ticked.clear()
    for (const id of ids) ticked.add(id)
  }

  return {
    isTicked,
    isAllTicked,
    tickedRows: computed(() => getRows().filter(isTicked)),
    toggle,
    toggleAll,
    clear: () => ticked.clear(),
  }
}

export type Ticks = ReturnType<typeof useTicks>

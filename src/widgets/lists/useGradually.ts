import { computed, onWatcherCleanup, ref, watch } from 'vue'
import { afterPaint } from '@/lib'

/**
 * Hands out a long list `step` items at a time, with a paint in between, so that the page takes taps at once and never
 * stalls. Another `pause` can let more urgent drawing go first. A new array starts again with `step` items, unless
 * `keepsCount`: then a new array shows whole at once if the old one was whole.
 */
export function useGradually<Item>(
  getItems: () => readonly Item[],
  step: number,
  { keepsCount = false, pause = afterPaint } = {},
) {
  const count = ref(step)

  watch(
    getItems,
    async (items) => {
      const left = new AbortController()
      onWatcherCleanup(() => left.abort())
      if (!keepsCount) count.value = step
      while (count.value < items.length) {
        await pause()
        if (left.signal.aborted) return
        count.value += step
      }
      count.value = Infinity
    },
    { immediate: true },
  )

  return { drawn: computed(() => getItems().slice(0, count.value)) }
}

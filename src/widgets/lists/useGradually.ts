import { computed, onWatcherCleanup, ref, watch } from 'vue'
import { afterPaint } from '@/lib'

/**
 * Hands out a long list `step` items first, and as many more after each paint, so that the page takes taps at once
 * and never pauses. Where something in sight is still to be drawn, the steps may wait for another `pause`. Another array
 * starts anew, unless `keepsCount`; what is added to one that is whole shows at once.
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

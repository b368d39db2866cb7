import { onMounted, onUnmounted, type Ref } from 'vue'

/** Calls `close` on every tap outside of an element. */
export function useTapElsewhere(element: Readonly<Ref<HTMLElement | null>>, close: () => void): void {
  function closeIfOutside({ target }: Event) {
    if (!(target instanceof Node && element.value?.contains(target))) close()
  }

  onMounted(() => document.addEventListener('click', closeIfOutside, true))
  onUnmounted(() => document.removeEventListener('click', closeIfOutside, true))
}

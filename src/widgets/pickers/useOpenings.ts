import { computed, ref } from 'vue'

/** A sheet that starts afresh each time it opens. */
export function useOpenings(onDismiss: () => void = () => undefined) {
  const isOpen = ref(false)
  /** The key of the sheet's content. */
  const opening = ref(0)

  function open(): void {
    opening.value++
    isOpen.value = true
  }

  function closeWith(answer: () => void): void {
    isOpen.value = false
    answer()
  }

  const dismiss = () => closeWith(onDismiss)

  return { isShown: computed({ get: () => isOpen.value, set: dismiss }), opening, open, closeWith, dismiss }
}

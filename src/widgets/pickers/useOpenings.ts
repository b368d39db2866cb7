import { computed, ref } from 'vue'

/** A sheet that starts afresh each time it opens and answers once, though it can be tapped while it slides away. */
export function useOpenings(onDismiss: () => void = () => undefined) {
  const isOpen = ref(false)
  /** The key of the sheet's content. */
  const opening = ref(0)

  function open(): void {
    if (isOpen.value) return
    opening.value++
    isOpen.value = true
  }

  function closeWith(answer: () => void): void {
    if (!isOpen.value) return
    isOpen.value = false
    answer()
  }

  const dismiss = () => closeWith(onDismiss)

  return { isShown: computed({ get: () => isOpen.value, set: dismiss }), opening, open, closeWith, dismiss }
}

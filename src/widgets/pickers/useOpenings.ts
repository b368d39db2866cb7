import { computed, ref } from 'vue'

/** A sheet that closes with an answer, or is dismissed. */
export function useOpenings(onDismiss: () => void = () => undefined) {
  const isOpen = ref(false)

  const open = () => void (isOpen.value = true)

  function closeWith(answer: () => void): void {
    isOpen.value = false
    answer()
  }

  const dismiss = () => closeWith(onDismiss)

  return { isShown: computed({ get: () => isOpen.value, set: dismiss }), open, closeWith, dismiss }
}

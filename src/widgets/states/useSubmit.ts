import { readonly, ref } from 'vue'
import { reportUnhandled } from '@/server'
import { useOwnPage } from '@/shell'

/**
 * Guards a write. `submit` tells whether it worked, and does nothing while it runs or once the page has been left.
 * `write` fails by throwing, or by returning false when it has told the user why.
 */
export function useSubmit<Args extends unknown[]>(write: (...args: Args) => Promise<unknown>) {
  const { isOpen } = useOwnPage()
  const busy = ref(false)

  async function submit(...args: Args): Promise<boolean> {
    if (busy.value || !isOpen()) return false
    busy.value = true
    try {
      return (await write(...args)) !== false
    } catch (error) {
      reportUnhandled(error)
      return false
    } finally {
      busy.value = false
    }
  }

  return { busy: readonly(busy), submit }
}

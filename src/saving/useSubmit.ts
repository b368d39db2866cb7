import { readonly, ref } from 'vue'
import { reportUnhandled } from '@/server'
import { useOwnPage } from '@/shell'

type Nothing = ReturnType<() => void>

/** If `write` gives nothing, `if (await submit())` would never hold. This type makes it an error. */
type Submitted<Result> = [Result] extends [Nothing] ? Nothing : Result | undefined

/**
 * Guards `write` against a second tap. `submit` runs it and gives its result. It gives undefined if `write` is still running
 * or the user has left the page, and after a failure, of which the user has been told.
 */
export function useSubmit<Args extends unknown[], Result>(write: (...args: Args) => Promise<Result>) {
  const { isOpen } = useOwnPage()
  const busy = ref(false)

  async function run(args: Args): Promise<Result | undefined> {
    if (busy.value || !isOpen()) return undefined
    busy.value = true
    try {
      return await write(...args)
    } catch (error) {
      reportUnhandled(error)
      return undefined
    } finally {
      busy.value = false
    }
  }

  return { busy: readonly(busy), submit: (...args: Args) => run(args) as Promise<Submitted<Result>> }
}

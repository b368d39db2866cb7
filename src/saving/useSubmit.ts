import { readonly, ref } from 'vue'
import { reportUnhandled } from '@/server'
import { useOwnPage } from '@/shell'

type Nothing = ReturnType<() => void>

/** A writer that gives nothing makes a type error of `if (await submit())`, which would never hold. */
type Submitted<Result> = [Result] extends [Nothing] ? Nothing : Result | undefined

/**
 * Guards a write. `submit` gives what `write` has given, and nothing where that did not run, since it still does or the page
 * has been left, nor after a failure, which has been shown.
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

import { ref, shallowRef } from 'vue'
import { reportUnhandled } from '@/server'

export type LoadState = 'loading' | 'failed' | 'empty' | 'ready'

/** Loads what a page shows, at once and on each `reload`, for a `LoadView`. The newest question wins. */
export function useLoad<Data>(
  fetchData: () => Promise<Data> | Data,
  isEmpty: (data: Data) => boolean = () => false,
) {
  const state = ref<LoadState>('loading')
  const data = shallowRef<Data>()
  let lastAsked = 0

  /** What is in sight stays there meanwhile, and also after a failure. */
  async function reload(): Promise<void> {
    const asked = ++lastAsked
    if (state.value === 'failed') state.value = 'loading'
    try {
      const fetched = fetchData()
      // What is at hand is drawn at once, without a loading state in between.
      const answer = fetched instanceof Promise ? await fetched : fetched
      if (asked !== lastAsked) return
      data.value = answer
      state.value = isEmpty(answer) ? 'empty' : 'ready'
    } catch (error) {
      reportUnhandled(error)
      if (asked === lastAsked && state.value === 'loading') state.value = 'failed'
    }
  }

  void reload()
  return { state, data, reload }
}

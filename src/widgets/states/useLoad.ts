import { computed, getCurrentScope, ref, shallowRef, type Ref } from 'vue'
import { isRightMissing, reportUnhandled } from '@/server'

export type LoadState = 'loading' | 'failed' | 'refused' | 'empty' | 'ready'

/** Whoever lacks a right is offered no second try. */
export const faultOf = (error: unknown) => (isRightMissing(error) ? 'refused' : 'failed')

/** What a `LoadView` draws. */
export interface Loadable<Data> {
  state: Readonly<Ref<LoadState>>
  data?: Readonly<Ref<Data | undefined>>
  reload: () => unknown
}

/**
 * Loads what a page shows, at once, for a `LoadView`. Only the newest request counts. Data that `isEmpty` calls empty
 * never reach the view's slot, so `(found) => !found` also takes `undefined` out of the slot's type.
 */
export function useLoad<Data, Empty extends Data = never>(
  fetchData: () => Promise<Data> | Data,
  isEmpty: ((data: Data) => data is Empty) | ((data: Data) => boolean) = () => false,
) {
  const progress = ref<'loading' | 'failed' | 'refused' | 'loaded'>('loading')
  /** The page may change the data, as when it removes a row. */
  const data = shallowRef<Exclude<Data, Empty>>()
  const scope = getCurrentScope()
  let lastAsked = 0

  const state = computed<LoadState>(() => {
    if (progress.value !== 'loaded') return progress.value
    return isEmpty(data.value as Data) ? 'empty' : 'ready'
  })

  /** Asks the same question again. What is in sight stays there meanwhile, and also after a failure. */
  async function refresh(): Promise<void> {
    // A page that waited for another one may go on after both have closed, when the user may be in another company.
    if (scope?.active === false) return
    const asked = ++lastAsked
    if (progress.value === 'failed') progress.value = 'loading'
    try {
      const fetched = fetchData()
      // What is at hand is drawn at once, without a loading state in between.
      const answer = fetched instanceof Promise ? await fetched : fetched
      if (asked !== lastAsked) return
      data.value = answer as Exclude<Data, Empty>
      progress.value = 'loaded'
    } catch (error) {
      reportUnhandled(error)
      if (asked === lastAsked && progress.value === 'loading') progress.value = faultOf(error)
    }
  }

  /** Asks a new question. The old data go at once. */
  function reload(): Promise<void> {
    progress.value = 'loading'
    data.value = undefined
    return refresh()
  }

  void refresh()
  return { state, data, refresh, reload }
}

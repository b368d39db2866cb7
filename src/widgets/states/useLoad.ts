import { computed, getCurrentScope, ref, shallowRef, type Ref } from 'vue'
import { isLost, isRightMissing, reportUnhandled } from '@/server'
import { inBackground } from '@/shell'
import { canRefreshLater } from './canRefreshLater'

export type LoadState = 'loading' | 'failed' | 'refused' | 'empty' | 'ready'

/** Whoever lacks a right is offered no second try. */
export const faultOf = (error: unknown) => (isRightMissing(error) ? 'refused' : 'failed')

/** What a `LoadView` draws. */
export interface Loadable<Data> {
  state: Readonly<Ref<LoadState>>
  data?: Readonly<Ref<Data | undefined>>
  startOver: () => unknown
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

  async function load(retries = 0): Promise<void> {
    // A page that waited for another one may go on after both have closed, when the user may be in another company.
    if (scope?.active === false) return
    const asked = ++lastAsked
    const shown = data.value
    if (progress.value === 'failed') progress.value = 'loading'
    try {
      const fetched = retries > 0 ? inBackground(fetchData) : fetchData()
      // What is at hand is drawn at once, without a loading state in between.
      const answer = fetched instanceof Promise ? await fetched : fetched
      if (asked !== lastAsked) return
      // The answer may not know yet what the page has changed meanwhile.
      if (data.value !== shown) return void loadLater(asked, retries)
      data.value = answer as Exclude<Data, Empty>
      progress.value = 'loaded'
    } catch (error) {
      reportUnhandled(error)
      if (asked !== lastAsked) return
      if (progress.value === 'loading') progress.value = faultOf(error)
      else if (isLost(error)) void loadLater(asked, retries)
    }
  }

  async function loadLater(asked: number, retries: number): Promise<void> {
    if ((await canRefreshLater(retries, scope)) && asked === lastAsked) await load(retries + 1)
  }

  /**
   * Asks the same question again. What is in sight stays there meanwhile, and also after a failure. If the answer is lost,
   * the question is repeated in the background until the answer is there.
   */
  const refresh = () => load()

  /** Asks a new question. The old data go at once. */
  function startOver(): Promise<void> {
    progress.value = 'loading'
    data.value = undefined
    return refresh()
  }

  void load()
  return { state, data, refresh, startOver }
}

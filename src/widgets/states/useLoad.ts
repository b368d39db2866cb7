import { computed, getCurrentScope, ref, shallowRef, type Ref } from 'vue'
import { isLost, isRightMissing, reportUnhandled } from '@/server'
import { inBackground, whenWorthRetrying } from '@/shell'
import { useSessionStore } from '@/store'

export type LoadState = 'loading' | 'failed' | 'refused' | 'empty' | 'ready'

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
  /** Gets the data in sight, to which it may add. */
  fetchData: (shown?: Data) => Promise<Data> | Data,
  isEmpty: ((data: Data) => data is Empty) | ((data: Data) => boolean) = () => false,
  /** Whether a refresh that has failed so is repeated by itself. A refusal may mean that what the page shows is gone. */
  isRepeated: (error: unknown) => boolean = isLost,
) {
  /** How the newest request stands. Meanwhile, the answer to an earlier one may be in sight. */
  const progress = ref<'loading' | 'failed' | 'refused' | 'ready'>('loading')
  const isLoaded = ref(false)
  /** The page may change the data, as when it removes a row. */
  const data = shallowRef<Exclude<Data, Empty>>()
  const scope = getCurrentScope()
  let lastAsked = 0

  const state = computed<LoadState>(() => {
    if (!isLoaded.value) return progress.value
    return isEmpty(data.value as Data) ? 'empty' : 'ready'
  })

  async function load(retries = 0): Promise<void> {
    // A page that waited for another one may go on after both have closed, when the user may be in another company.
    if (scope?.active === false) return
    const asked = ++lastAsked
    const shown = data.value
    const ask = () => fetchData(shown)
    progress.value = 'loading'
    try {
      const fetched = retries > 0 ? inBackground(ask) : ask()
      // What is at hand is drawn at once, without a loading state in between.
      const answer = fetched instanceof Promise ? await fetched : fetched
      if (asked !== lastAsked) return
      // The answer may not know yet what the page has changed meanwhile.
      if (data.value !== shown) return void loadLater(asked, retries)
      data.value = answer as Exclude<Data, Empty>
      isLoaded.value = true
      progress.value = 'ready'
    } catch (error) {
      reportUnhandled(error)
      if (asked !== lastAsked) return
      // Whoever lacks a right is offered no second try.
      progress.value = isRightMissing(error) ? 'refused' : 'failed'
      if (progress.value === 'failed' && isLoaded.value && isRepeated(error)) void loadLater(asked, retries)
    }
  }

  /**
   * Asks again once that makes sense. Without another try, the page may lack what the user has just saved. They would believe
   * that the save has failed, and repeat it.
   */
  async function loadLater(asked: number, retries: number): Promise<void> {
    const session = useSessionStore()
    const { restarts } = session
    await whenWorthRetrying(retries)
    // What was made after its page had opened has no scope. On the login page, its request would count as the end of a session,
    // and what was typed there would go.
    if (session.restarts === restarts && asked === lastAsked) await load(retries + 1)
  }

  /**
   * Asks the same question again. What is in sight stays there meanwhile, and also after a failure. If the answer is lost,
   * the question is repeated in the background until the answer is there.
   */
  const refresh = () => load()

  /** Asks a new question. The old data go at once. */
  function startOver(): Promise<void> {
    progress.value = 'loading'
    isLoaded.value = false
    data.value = undefined
    return refresh()
  }

  void load()
  return { state, progress, data, refresh, startOver }
}

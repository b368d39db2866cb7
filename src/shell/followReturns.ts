import { SECOND } from '@/lib'

/** A phone cuts off what is under way only if the app has been out of sight for longer. */
const SHORT_LOOK = 10 * SECOND

/**
 * Calls `act` each time the user comes back from a locked phone or another app, and tells it whether what was under way may have
 * been cut off. Gives the function that ends this.
 */
export function followReturns(act: (isCutOff: boolean) => unknown): () => void {
  let leftAt = Date.now()
  function follow() {
    if (document.hidden) leftAt = Date.now()
    else act(Date.now() - leftAt > SHORT_LOOK)
  }
  document.addEventListener('visibilitychange', follow)
  return () => document.removeEventListener('visibilitychange', follow)
}

import { MINUTE } from './time.ts'

/**
 * A timeout of any length; returns the function that cancels it. It looks at the clock twice a minute,
 * because a plain timeout fires at once beyond 24.8 days and stands still while the phone sleeps.
 */
export function setLongTimeout(run: () => void, delay: number): () => void {
  const due = Date.now() + delay
  let timer: ReturnType<typeof setTimeout>
  function wait() {
    timer = setTimeout(() => (Date.now() >= due ? run() : wait()), Math.min(due - Date.now(), MINUTE / 2))
  }
  wait()
  return () => clearTimeout(timer)
}

/** Runs `run` once the calls have paused for `wait` ms. Each debounced function has its own timer. */
export function debounce<Args extends unknown[]>(run: (...args: Args) => void, wait: number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const cancel = () => clearTimeout(timer)
  function debounced(...args: Args) {
    cancel()
    timer = setTimeout(() => run(...args), wait)
  }
  return Object.assign(debounced, { cancel })
}

/** Runs `run` at most once a period and drops the calls in between. */
export function throttle<Args extends unknown[]>(run: (...args: Args) => void, period: number) {
  let lastRun = -Infinity
  return (...args: Args) => {
    if (Date.now() - lastRun < period) return
    lastRun = Date.now()
    run(...args)
  }
}

/** Waits until the browser has nothing more urgent to do. Safari does not tell, and gets a pause for a tap to come through. */
export function whenIdle(): Promise<unknown> {
  return new Promise((resolve) =>
    'requestIdleCallback' in globalThis ? requestIdleCallback(resolve) : setTimeout(resolve, 50),
  )
}

/** Waits until the next frame has been painted. */
export function afterPaint(): Promise<unknown> {
  return new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
}

export function delay(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms))
}

/** Waits for the end, and tells whether it is a good one. */
export const succeeds = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    () => false,
  )

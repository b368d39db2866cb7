import { reportUnhandled } from '@/server'

/** What a form is still busy with, so that a save can wait for it. Work fails by throwing, or by giving false. */
export function createPendingWork() {
  const waiting = new Map<unknown, { timer: ReturnType<typeof setTimeout>; start: () => void }>()
  /** Each with the key under which it has waited. */
  const running = new Map<Promise<boolean>, unknown>()

  function track(work: Promise<unknown>, key: unknown = work): void {
    const ending: Promise<boolean> = work
      .then((result) => result !== false)
      .catch((error: unknown) => {
        reportUnhandled(error)
        return false
      })
      .finally(() => running.delete(ending))
    running.set(ending, key)
  }

  function cancel(key: unknown): void {
    clearTimeout(waiting.get(key)?.timer)
    waiting.delete(key)
  }

  /** Runs after `delay` ms, in place of what waits under the same key. */
  function later(key: unknown, delay: number, run: () => unknown): void {
    cancel(key)
    function start() {
      cancel(key)
      track(Promise.resolve().then(run), key)
    }
    waiting.set(key, { timer: setTimeout(start, delay), start })
  }

  /** Whether anything waits or runs, other than the work of the key `except`. */
  const isBusy = (except?: unknown) => [...waiting.keys(), ...running.values()].some((key) => key !== except)

  /** Starts what waits, and ends when nothing runs any more. Tells whether all of it went well. */
  async function finish(): Promise<boolean> {
    const results: boolean[] = []
    while (isBusy()) {
      for (const { start } of [...waiting.values()]) start()
      results.push(...(await Promise.all(running.keys())))
    }
    return results.every(Boolean)
  }

  return { track, later, cancel, isBusy, finish, cancelAll: () => [...waiting.keys()].forEach(cancel) }
}

export type PendingWork = ReturnType<typeof createPendingWork>

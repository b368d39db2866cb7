import { reportUnhandled } from '@/server'

/** Gives false if it has failed, for example on a lost connection. */
export type Job = () => Promise<boolean>

/** What a form has still to do, so that a save can wait for it. Work fails by throwing, or by giving false. */
export function createPendingWork() {
  const waiting = new Map<unknown, { timer: ReturnType<typeof setTimeout>; start: () => void }>()
  const running = new Set<Promise<boolean>>()
  const failed = new Set<Job>()

  function track(work: Promise<unknown>): void {
    const ending: Promise<boolean> = work
      .then((result) => result !== false)
      .catch((error: unknown) => {
        reportUnhandled(error)
        return false
      })
      .finally(() => running.delete(ending))
    running.add(ending)
  }

  /** Starts a `job` that has to go well before a save. If it fails, each save first does it again. */
  function startWithRetry(job: Job): void {
    failed.delete(job)
    track(
      job().then((isWell) => {
        if (!isWell) failed.add(job)
        return isWell
      }),
    )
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
      track(new Promise((resolve) => resolve(run())))
    }
    waiting.set(key, { timer: setTimeout(start, delay), start })
  }

  /** Does at once what waits for its time. */
  function startWaiting(): void {
    for (const { start } of [...waiting.values()]) start()
  }

  const isBusy = () => waiting.size > 0 || running.size > 0

  /** Does what has failed and what waits, and ends when nothing runs any more. Tells whether all of it went well. */
  async function finish(): Promise<boolean> {
    for (const job of [...failed]) startWithRetry(job)
    const results: boolean[] = []
    while (isBusy()) {
      startWaiting()
      results.push(...(await Promise.all(running)))
    }
    return results.every(Boolean)
  }

  /** For a form that was left, or gets other fields. What runs already goes on. */
  function drop(): void {
    for (const key of [...waiting.keys()]) cancel(key)
    failed.clear()
  }

  return { track, startWithRetry, later, cancel, startWaiting, isBusy, finish, drop }
}

export type PendingWork = ReturnType<typeof createPendingWork>

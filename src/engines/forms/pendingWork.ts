import { reportUnhandled } from '@/server'

/** Gives false if it has failed, for example on a lost line. */
export type Job = () => Promise<boolean>

/** What a form has still to do, so that a save can wait for it. Work fails by throwing, or by giving false. */
export function createPendingWork() {
  const waiting = new Map<unknown, { timer: ReturnType<typeof setTimeout>; start: () => void }>()
  /** Each with the key under which it has waited. */
  const running = new Map<Promise<boolean>, unknown>()
  const failed = new Set<Job>()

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

  /** Does a `job` that has to go well before a save. If it fails, `takeFailed` gives it to be done again. */
  function owe(job: Job): Promise<boolean> {
    const ending = job().then((isWell) => {
      if (!isWell) failed.add(job)
      return isWell
    })
    track(ending)
    return ending
  }

  function takeFailed(): Job[] {
    const jobs = [...failed]
    failed.clear()
    return jobs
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

  /** For a form that was left, or gets other fields. What runs already goes on. */
  function drop(): void {
    for (const key of [...waiting.keys()]) cancel(key)
    failed.clear()
  }

  return { track, owe, takeFailed, later, cancel, isBusy, finish, drop }
}

export type PendingWork = ReturnType<typeof createPendingWork>

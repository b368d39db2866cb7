let isRunning = false

/** The request layers ask this at the start of a request, before they wait for anything. */
export const isInBackground = () => isRunning

/** Requests that `ask` sends before it waits for anything keep no page open, and show neither a mask nor a failed read. */
export function inBackground<Result>(ask: () => Result): Result {
  const wasRunning = isRunning
  isRunning = true
  try {
    return ask()
  } finally {
    isRunning = wasRunning
  }
}

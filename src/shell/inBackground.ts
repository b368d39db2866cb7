let isRunning = false

/** For the layers, at the start of a request. */
export const isInBackground = () => isRunning

/** Nobody waits for what `ask` sends at once: it shows neither a mask nor a failure, and gives up early. */
export function inBackground<Result>(ask: () => Result): Result {
  const wasRunning = isRunning
  isRunning = true
  try {
    return ask()
  } finally {
    isRunning = wasRunning
  }
}

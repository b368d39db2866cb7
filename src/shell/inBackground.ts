/** Sets the flag while `run` has not ended or waited for anything yet. Such calls may stand within each other. */
export function whileSet<Result>(flag: { isSet: boolean }, run: () => Result): Result {
  const { isSet } = flag
  flag.isSet = true
  try {
    return run()
  } finally {
    flag.isSet = isSet
  }
}

const background = { isSet: false }

/** The request layers ask this at the start of a request, before they wait for anything. */
export const isInBackground = () => background.isSet

/** Requests that `ask` sends before it waits for anything keep no page open, and show neither a mask nor a failed read. */
export const inBackground = <Result>(ask: () => Result) => whileSet(background, ask)

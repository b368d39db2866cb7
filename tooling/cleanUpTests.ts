// The unit tests share one process, so that the app is loaded once. Each leaves it as it was.
import { beforeEach, onTestFinished, vi } from 'vitest'

beforeEach(() =>
  // The last to run, after whatever the test itself has still to end.
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
    if (!('localStorage' in globalThis)) return
    localStorage.clear()
    sessionStorage.clear()
  }),
)

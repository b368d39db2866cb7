// The loading mask shows while somebody holds it. A hold lapses with the page that it was taken on,
// so neither Back nor a relaunch leaves the user behind a mask that is no longer theirs.
import { computed, shallowRef } from 'vue'
import type { OpenPage } from './openPage'
import { pagesInSight } from './screen'
import { stack } from './stack'

interface Hold {
  title: string
  page: OpenPage | undefined
  /** The page may show by itself that it loads. */
  isReading: boolean
  /** Left up for whatever comes next, with nobody to release it but `hideLoading`. */
  isKept: boolean
}

const holds = shallowRef<readonly Hold[]>([])
let isQuiet = false
const liveHolds = computed(() => holds.value.filter(({ page }) => page && stack.value.includes(page)))

export const mask = computed(() => liveHolds.value.at(-1))
export const hasSpinner = computed(() =>
  liveHolds.value.some(({ isReading, page }) => !isReading || !page?.loadingParts.value),
)

export function holdMask(title = '', { isReading = false, page = pagesInSight(stack.value)[0] } = {}) {
  const hold: Hold = { title, page, isReading, isKept: false }
  if (!isQuiet) holds.value = [...liveHolds.value, hold]
  return {
    release(): void {
      holds.value = holds.value.filter((other) => other !== hold)
    },
    /** Leaves the mask up, as if by `showLoading`. */
    keep(): void {
      hold.isKept = true
    },
  }
}

/** For a write whose answer may be lost. The mask then lies on the page that is in sight now. */
export function planMask(title: string) {
  const [page] = pagesInSight(stack.value)
  return () => {
    if (page) page.isCertain = false
    return holdMask(title, { page })
  }
}

/** What `run` asks for at once shows no mask: the user has not asked for it, and may go on meanwhile. */
export function withoutMask(run: () => unknown): void {
  isQuiet = true
  try {
    run()
  } finally {
    isQuiet = false
  }
}

/** Shows the mask until `hideLoading`, or until a request ends. */
export function showLoading(title = ''): void {
  holdMask(title).keep()
}

/** Takes down the mask, unless a running request still holds it. */
export function hideLoading(): void {
  holds.value = holds.value.filter((hold) => !hold.isKept)
}

/** The title of a mask that was left up, if there is one. */
export function keptMaskTitle(): string | undefined {
  return liveHolds.value.find((hold) => hold.isKept)?.title
}
